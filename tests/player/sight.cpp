// A person's eyes: what the camera shows of the board, large enough, uncovered and inside the screen.
#include "tests/player/sight.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <unordered_set>
#include <utility>

#include "engine/engine.h"
#include "engine/sight.h"
#include "game/outcome/game_hud.h"
#include "game/outcome/iso_view.h"
#include "tests/player/look.h"

namespace player {
namespace {

using engine::Vec2, engine::Vec3, engine::Box2;
using Kind = QV::Policy::JJ2Ladder::Mechanic;

constexpr float kSides = 24, kFingertip = 96;  // canvas units: room at both sides, between two that are tapped
constexpr float kLeastShare = 0.3f;            // of a ball that one has to see
constexpr float kRounding = 1.5f;
constexpr float kSamePlace = 0.01f;
constexpr int kSweep = 72;  // places on the way round a ring

struct Spot {  // on the screen, in canvas units from its lower left corner
  std::string name;
  Vec2 at;
  float radius = 0;
};

class Eyes {
 public:
  explicit Eyes(QV::DotGameManager& game) : game_(game), camera_(*game.View_Camera()) {}
  std::vector<std::string> Look();

 private:
  Spot See(std::string name, Vec3 at, float radius) const;
  void Collect();
  void Collect_Sweeps();
  void Collect_Lines();
  void Judge_Sides();
  void Judge_Cards();
  void Judge_Fingers();
  void Miss(const std::string& what, const std::string& name, float by);

  QV::DotGameManager& game_;
  engine::Camera& camera_;
  std::vector<Spot> spots_;
  std::map<std::string, float> missing_;
};

Spot Eyes::See(std::string name, Vec3 at, float radius) const {
  const float unit = engine::Screen::pixels_per_unit();
  const Vec3 right = camera_.object().world_rotation() * Vec3{radius, 0, 0};
  const Vec2 middle = camera_.WorldToScreen(at);
  return {std::move(name), middle * (1 / unit),
          engine::Distance(middle, Vec2(camera_.WorldToScreen(at + right))) / unit};
}

void Eyes::Miss(const std::string& what, const std::string& name, float by) {
  if (by <= kRounding) return;
  float& worst = missing_[what + " " + name];
  worst = std::max(worst, by);
}

// Dots far back in a queue may leave the screen: their turn comes.
void Eyes::Collect() {
  std::vector<const engine::Object*> later;
  const auto wait = [&](const auto& queue, std::size_t from) {
    for (std::size_t i = from; i < queue.size(); ++i)
      if (queue[i]) later.push_back(queue[i].get());
  };
  if (game_.jj2_row.Mechanic != Kind::GV) wait(game_.dot_queue, 1);
  wait(game_.blank_top_dot_queue, 1);
  for (const engine::Object* dot : game_.dot_parent->children()) {
    const auto disc = dot->find<engine::Sprite>();
    if (!dot->active() || dot->gone() || !disc || !disc->enabled() || !disc->picture ||
        std::ranges::find(later, dot) != later.end())
      continue;
    spots_.push_back(See(dot->name(), dot->world_position(), disc->world_radius()));
    if (const auto ball = dot->find<engine::Ball>())
      Miss("hidden", dot->name(), 100 * (kLeastShare - engine::SeenShare(camera_, *ball)));
  }
  for (const auto& ring : game_.rings)
    if (const auto hub = ring->object().find<engine::Sprite>())
      spots_.push_back(See("hub", ring->object().world_position(), hub->world_radius()));
}

// Where a ring's dots will come by.
void Eyes::Collect_Sweeps() {
  if (game_.mechanic->own_places()) return;
  for (const auto& ring : game_.rings) {
    float radius = 0;
    for (const auto& info : ring->dots_circulating)
      if (info->sprite) radius = std::max(radius, RadiusOf(*info->sprite));
    for (int i = 0; i < kSweep; ++i)
      spots_.push_back(See("ring",
                           QV::DotRotationManager::CalculateNewPosition(
                               ring->object().world_position(),
                               360.0f / kSweep * static_cast<float>(i) * engine::kDegrees, ring->radius),
                           radius));
  }
}

void Eyes::Collect_Lines() {
  for (const engine::Object* line : game_.lines_view->children())
    if (const auto way = line->find<engine::Line>())
      if (way->enabled() &&
          (line->name() == "GV_Loop" || line->name() == "ZE_Wall" || line->name().starts_with("EK_Orbit")))
        for (const Vec3 at : way->points) spots_.push_back(See(line->name(), at, way->width * way->start_width / 2));
  for (const engine::Object* line : game_.lines_view->children())
    if (const auto marker = line->find<engine::Sprite>(); marker && line->name().starts_with("ZE_Stop"))
      spots_.push_back(See(line->name(), line->world_position(), marker->world_radius()));
}

void Eyes::Judge_Sides() {
  const Vec2 canvas = engine::Screen::canvas();
  for (const Spot& spot : spots_) {
    Miss("off the side", spot.name, kSides - (spot.at.x - spot.radius));
    Miss("off the side", spot.name, spot.at.x + spot.radius - (canvas.x - kSides));
    if (game_.jj2_row.Mechanic == Kind::VV) continue;
    Miss("below the screen", spot.name, spot.radius - spot.at.y);
    Miss("above the screen", spot.name, spot.at.y + spot.radius - canvas.y);
  }
}

void Eyes::Judge_Cards() {
  if (game_.jj2_row.Mechanic == Kind::VV) return;  // its upper end comes down with the climb
  const float unit = engine::Screen::pixels_per_unit();
  for (const auto& card : {game_.hud->instruction_card.ref(), game_.hud->time_card.ref()}) {
    if (!card->active_self()) continue;
    const Box2 box = card->find<engine::Rect>()->on_screen();
    const float middle = engine::Screen::canvas().x / 2, half = box.width / unit / 2, low = box.y / unit,
                high = low + box.height / unit;
    for (const Spot& spot : spots_) {
      const float beside = std::fabs(spot.at.x - middle) - half;
      if (beside >= spot.radius || spot.at.y - spot.radius >= high) continue;
      Miss("under " + card->name(), spot.name, std::min(spot.at.y + spot.radius - low, spot.radius - beside));
    }
  }
}

// Where one chooses what fires: the dots, or the circles that they are meant for.
void Eyes::Judge_Fingers() {
  const auto outlook = player::Look(game_, {});
  if (!outlook || outlook->choices.empty()) return;
  std::vector<Spot> taps;
  if (game_.jj2_row.Mechanic == Kind::WW) {
    for (const auto& ring : game_.rings) taps.push_back(See("", ring->object().world_position(), 0));
  } else {
    for (const auto& choice : outlook->choices)
      taps.push_back(See("", {static_cast<float>(choice.x), static_cast<float>(choice.y)}, 0));
  }
  for (std::size_t i = 0; i < taps.size(); ++i)
    for (std::size_t j = 0; j < i; ++j)
      Miss("too close", std::to_string(j) + "-" + std::to_string(i),
           kFingertip - engine::Distance(taps[i].at, taps[j].at));
}

std::vector<std::string> Eyes::Look() {
  Collect();
  Collect_Sweeps();
  Collect_Lines();
  Judge_Sides();
  Judge_Cards();
  Judge_Fingers();
  std::vector<std::string> told;
  for (const auto& [what, by] : missing_) told.push_back(what + " by " + std::to_string(std::lround(by)));
  return told;
}

}  // namespace

bool Can_Be_Tapped(QV::DotGameManager& game, engine::Vec2 on_board) {
  engine::Camera& camera = *game.View_Camera();
  const Vec2 pixel = camera.WorldToScreen(on_board);
  if (!engine::Box2{0, 0, static_cast<float>(engine::Screen::width()), static_cast<float>(engine::Screen::height())}
           .Contains(pixel))
    return false;
  for (const engine::Renderer* one : engine::Renderer::All()) {
    if (one->kind() != engine::Renderer::Kind::Ball || !one->shown()) continue;
    if (engine::Distance(Vec2(one->object().world_position()), on_board) < kSamePlace)
      return engine::SeenShare(camera, static_cast<const engine::Ball&>(*one)) >= kLeastShare;
  }
  return true;
}

bool Noticed(QV::DotGameManager& game, const engine::Object& piece) {
  static std::uint64_t attempt = 0;
  static std::unordered_set<std::uint64_t> noticed;
  if (std::exchange(attempt, game.id()) != game.id()) noticed.clear();
  if (noticed.contains(piece.id())) return true;
  const auto disc = piece.find<engine::Sprite>();
  if (QV::QVIsoView::Active && disc && disc->picture) {
    const auto ball = piece.find<engine::Ball>();  // made by the view that comes next
    if (!ball || engine::SeenShare(*game.View_Camera(), *ball) < kLeastShare) return false;
  }
  return noticed.insert(piece.id()).second;
}

std::vector<std::string> Out_Of_Sight(QV::DotGameManager& game) { return Eyes(game).Look(); }

}  // namespace player
