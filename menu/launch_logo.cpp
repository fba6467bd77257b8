#include "menu/launch_logo.h"

#include <utility>

#include "core/icons.h"
#include "core/reliability.h"
#include "core/theme.h"
#include "engine/engine.h"
#include "menu/rules/launch_logo.h"

namespace QV {
namespace {

using engine::Colour, engine::Guard, engine::kBlack, engine::Vec2;
using Art = Policy::LaunchLogo;

constexpr float kMenuFallbackSeconds = 2.5f, kLifetimeSeconds = 20;
constexpr float kShrinksTo = 0.6f;  // of the mark, when there is no ball to land on

Vec2 Screen_Size() {
  return {static_cast<float>(engine::Screen::width()), static_cast<float>(engine::Screen::height())};
}

}  // namespace

// The ball on which the mark lands.
struct QVLaunchLogo::Hero {
  Ref<engine::Object> object;
  Ref<engine::Rect> rect;
  Ref<engine::Group> group;
  bool added_group = false, owns_scale = false;
  float rest_scale = 0, set_scale = 0;
  Colour ink = kBlack;

  Hero(const Ref<engine::Object>& hero, float rest) : object(hero), owns_scale(rest > 0), rest_scale(rest) {
    if (!object) return;
    rect = object->find<engine::Rect>();
    group = object->find<engine::Group>();
    if ((added_group = !group)) group = object->add<engine::Group>();
    group->alpha = 0;
    if (const auto ball = object->find_in_children<engine::Image>()) ink = ball->colour.WithAlpha(1);
    if (owns_scale) Scale(1.08f);
  }
  void Scale(float of_rest) { object->set_scale(set_scale = rest_scale * of_rest); }
  void Show(const Art::Pose& pose) {
    if (!object) return;
    group->alpha = pose.hero;
    owns_scale &= object->scale().x == set_scale;  // else the menu moves it now
    if (owns_scale) Scale(pose.heroScale);
  }
  void Settle() {
    if (!object) return;
    if (owns_scale && object->scale().x == set_scale) Scale(1);
    group->alpha = 1;
    if (added_group) group->Destroy();
  }
};

void QVLaunchLogo::Show(float handover_seconds) {
  if (instance || !Launch_Mark() || !Wordmark()) return;
  engine::Object& object = engine::Object::Make("QV_Launch_Logo");
  const bool built = Guard("QVLaunchLogo.Show", [&] {
    object.Keep();
    auto& logo = object.add<QVLaunchLogo>();
    if (handover_seconds > 0) logo.seconds = handover_seconds;
    logo.created_at = engine::Time::real_now();
    logo.Build();
    instance = logo;
    engine::Scenes::OnLoaded(logo, [&logo](const std::string& scene) { logo.Scene_Loaded(scene); });
  });
  if (!built) object.Destroy();
}

void QVLaunchLogo::Build() {
  object().add<engine::Canvas>(engine::Stack::LaunchLogo);
  const auto part = [this](std::string_view name, const engine::PicturePtr& picture, Colour colour) {
    engine::Object& child = engine::Object::Make(name, object());
    child.add<engine::Rect>().Fill();
    auto& image = child.add<engine::Image>();
    image.picture = picture;
    image.colour = colour;
    image.catches_touches = false;
    return Ref<engine::Image>(image);
  };
  cover = part("Cover", nullptr, Theme::kPaper);
  word = part("Wordmark", Wordmark(), kBlack);
  mark = part("Mark", Launch_Mark(), kBlack);
  Lay_Out();
}

namespace {

void Set_Anchors(engine::Image& image, Vec2 centre, Vec2 size) {
  auto& rect = *image.object().find<engine::Rect>();
  rect.set_anchors(centre - size * 0.5f, centre + size * 0.5f);
  rect.set_position({});
  rect.set_size({});
}

}  // namespace

void QVLaunchLogo::Lay_Out() {
  const Vec2 screen = Screen_Size();
  if (std::exchange(laid_out, screen) == screen) return;
  const bool fills = screen.x <= screen.y;  // a phone's screen, as its own launch picture does
  const auto art = Art::For(fills, screen.x, screen.y);
  const auto place = [&](const engine::Image& image, const Art::Box& box) -> Place {
    const auto at = Art::Place(box, Art::Frame(art, screen.x, screen.y), static_cast<float>(image.picture->width()),
                               static_cast<float>(image.picture->height()));
    return {{at.cx / screen.x, at.cy / screen.y}, {at.w / screen.x, at.h / screen.y}};
  };
  const Place words = place(*word, Art::Wordmark(art));
  mark_home = place(*mark, Art::Mark(art));
  Set_Anchors(*word, words.centre, words.size);
  Set_Anchors(*mark, mark_home.centre, mark_home.size);
}

void QVLaunchLogo::OnFrame() {
  const bool fine = Guard("QVLaunchLogo.Update", [this] {
    if (!handing_over) Lay_Out();
  });
  if (!fine || engine::Time::real_now() - created_at > kLifetimeSeconds) Remove();
}

void QVLaunchLogo::Remove() {
  if (instance == this) instance = nullptr;
  object().Destroy();
}

// --- the hand-over

void QVLaunchLogo::Scene_Loaded(const std::string& scene) {
  if (handing_over) return;
  if (scene == "Menu")
    Run(Menu_Fallback(*this));
  else
    Hand_Over({}, 0);
}

engine::Routine QVLaunchLogo::Menu_Fallback(QVLaunchLogo& self) {
  co_await engine::RealSeconds{kMenuFallbackSeconds};
  if (!self.handing_over) Hand_Over({}, 0);
}

bool QVLaunchLogo::Hand_Over(Ref<engine::Object> hero, float rest_scale) {
  if (!Waiting()) return false;
  instance->handing_over = true;
  instance->Run(Glide(*instance, hero, rest_scale));
  return true;
}

engine::Routine QVLaunchLogo::Glide(QVLaunchLogo& self, Ref<engine::Object> object, float rest_scale) {
  co_await engine::NextFrame{};
  co_await engine::NextFrame{};
  Hero hero(object, rest_scale);
  for (float elapsed = 0, u = 0; u < 1;) {
    co_await engine::NextFrame{};
    elapsed += Art::Step(engine::Time::unscaled_delta());
    u = Art::Clamp01(elapsed / self.seconds);
    if (!Guard("QVLaunchLogo.Run", [&] { self.Pose(hero, u); })) break;
  }
  Guard("QVLaunchLogo.Run.finish", [&] { hero.Settle(); });
  self.Remove();
}

void QVLaunchLogo::Pose(Hero& hero, float u) {
  const Vec2 screen = Screen_Size();
  const Art::Pose pose = Art::At(u);
  Place target{mark_home.centre, mark_home.size * kShrinksTo};
  if (const engine::Box2 ball = hero.rect ? hero.rect->on_screen() : engine::Box2{}; ball.width > 1) {
    const float width = hero.owns_scale ? ball.width / pose.heroScale : ball.width;
    target = {{ball.centre().x / screen.x, ball.centre().y / screen.y},
              mark_home.size * Art::MarkEndScale(screen.x * mark_home.size.x, width)};
  }
  const auto on_the_way = [&](Vec2 from, Vec2 to) { return from + (to - from) * pose.condense; };
  Set_Anchors(*mark, on_the_way(mark_home.centre, target.centre), on_the_way(mark_home.size, target.size));
  const float lit = Art::Clamp01(1 - pose.cover);
  mark->colour = {hero.ink.r * lit, hero.ink.g * lit, hero.ink.b * lit, pose.mark};
  word->colour = kBlack.WithAlpha(pose.word);
  cover->colour = Theme::kPaper.WithAlpha(pose.cover);
  hero.Show(pose);
}

}  // namespace QV
