// A person's eyes: what the camera shows of the board, large enough, uncovered and inside the screen.
#include "tests/player/sight.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <string_view>
#include <unordered_set>
#include <utility>

#include "engine/engine.h"
#include "engine/sight.h"
#include "game/mechanics/pp/pp_mechanic.h"
#include "game/mechanics/volley.h"
#include "game/outcome/game_hud.h"
#include "tests/player/look.h"

namespace player {
namespace {

using engine::Vec2, engine::Vec3, engine::Renderer;
using Kind = QV::Policy::JJ2Ladder::Mechanic;

// Canvas units: room at both sides, between two that are tapped, and the smallest that a dot may be.
constexpr float kSides = 24, kFingertip = 96, kSmallest = 24;
constexpr float kLeastShare = 0.3f;  // of a piece that one has to see
constexpr float kRounding = 2.5f;
constexpr float kSamePlace = 0.01f;
constexpr int kSweep = 72;  // places on the way round a ring

struct Spot {  // on the screen, in canvas units from its lower left corner
  std::string name;
  Vec2 at;
  float radius = 0;
};

struct Piece {
  const engine::Object* what;
  const Renderer* drawn;
};

// Dots further back in a queue may stand behind others or leave the screen: their turn comes.
std::vector<const engine::Object*> Later(const QV::DotGameManager& game) {
  std::vector<const engine::Object*> later;
  const auto wait = [&](const auto& queue) {
    for (std::size_t i = 1; i < queue.size(); ++i)
      if (queue[i]) later.push_back(queue[i].get());
  };
  wait(game.blank_top_dot_queue);
  if (const auto* volleys = dynamic_cast<const QV::VolleyMechanic*>(game.mechanic.get()))
    std::ranges::for_each(volleys->queues, wait);
  else if (game.jj2_row.Mechanic != Kind::GV)
    wait(game.dot_queue);
  return later;
}

// All that can decide a level: what one plays with, must avoid or reach. Sticks are known by their dots, free ones by
// the open ring at their end.
std::vector<Piece> Pieces(const QV::DotGameManager& game) {
  std::vector<Piece> pieces;
  const auto add = [&](const engine::Object& object, const engine::Object* what = nullptr) {
    for (const auto& one : object.all_in_children<Renderer>()) {
      const bool stands_for_line = one->kind() == Renderer::Kind::Tube;
      const engine::Object* own = stands_for_line ? one->object().parent().get() : &one->object();
      if (one->shown() && engine::StandingOf(*one) != engine::Standing::Print)
        pieces.push_back({what ? what : own, one.get()});
    }
  };
  const auto later = Later(game);
  for (const engine::Object* piece : game.dot_parent->children())
    if (std::ranges::find(later, piece) == later.end()) add(*piece);
  for (const auto& ring : game.rings) add(ring->object());
  for (const engine::Object* line : game.lines_view->children())
    if (line->name().starts_with("ZE_Stop") || line->name().starts_with("Thread_Goal")) add(*line);
  if (const auto* sticks = dynamic_cast<const QV::PPMechanic*>(game.mechanic.get()))
    for (const auto& end : sticks->free_ends)
      if (end.mark) add(*end.mark, end.stick.get());
  return pieces;
}

// What stands in the upper half of a climb comes down, and out from behind the rest, before one is there.
bool Comes_Nearer(QV::DotGameManager& game, const engine::Object& piece) {
  const float middle = static_cast<float>(engine::Screen::height()) / 2;
  return game.jj2_row.Mechanic == Kind::VV && game.View_Camera()->WorldToScreen(piece.world_position()).y > middle;
}

struct Memory {
  std::uint64_t attempt = 0;
  std::unordered_set<std::uint64_t> noticed;
};
Memory& Remembered() {
  static Memory known;
  return known;
}

class Eyes {
 public:
  explicit Eyes(QV::DotGameManager& game)
      : game_(game), camera_(*game.View_Camera()), asked_(1 / std::max(1.0f, game.Players_Zoom())) {}
  std::vector<std::string> Look();

 private:
  Spot See(std::string name, Vec3 at, float radius) const;
  engine::Box2 Ink_Of(const engine::Text& text) const;
  void Collect();
  void Collect_Sweeps();
  void Collect_Maze();
  void Collect_Climb();
  void Judge_Side(const Spot& spot);
  void Judge_Sides();
  void Judge_Signs();
  std::vector<Spot> With_Those_That_Wait() const;
  void Judge_Cards();
  void Judge_Hint();
  void Judge_Header();
  void Judge_Fingers();
  void Miss(const std::string& what, const std::string& name, float by);

  QV::DotGameManager& game_;
  engine::Camera& camera_;
  float asked_;  // of the usual size: who zooms out wants all smaller
  std::vector<Spot> spots_;
  std::map<std::string, float> missing_;
};

Spot Eyes::See(std::string name, Vec3 at, float radius) const {
  const float unit = engine::Screen::pixels_per_unit();
  const Vec3 middle = camera_.WorldToScreen(at);
  return {std::move(name), Vec2(middle) * (1 / unit), radius * camera_.PixelsPerUnit(middle.z) / unit};
}

void Eyes::Miss(const std::string& what, const std::string& name, float by) {
  if (by <= kRounding) return;
  float& worst = missing_[what + " " + name];
  worst = std::max(worst, by);
}

void Eyes::Collect() {
  const auto later = Later(game_);
  for (const engine::Object* dot : game_.dot_parent->children()) {
    const auto disc = dot->find<engine::Sprite>();
    if (!dot->active() || dot->gone() || !disc || !disc->enabled() || !disc->picture ||
        std::ranges::find(later, dot) != later.end())
      continue;
    const Spot& spot = spots_.emplace_back(See(dot->name(), dot->world_position(), disc->world_radius()));
    if (game_.jj2_row.Mechanic != Kind::VV) Miss("too small", spot.name, kSmallest * asked_ - 2 * spot.radius);
  }
  for (const auto& ring : game_.rings)
    if (const auto hub = ring->object().find<engine::Sprite>())
      spots_.push_back(See("hub", ring->object().world_position(), hub->world_radius()));
}

// Where a ring's dots will come by.
void Eyes::Collect_Sweeps() {
  float largest = 0;
  for (const auto& ring : game_.rings) {
    float radius = 0;
    for (const auto& info : ring->dots_circulating)
      if (info->sprite) radius = std::max(radius, RadiusOf(*info->sprite));
    largest = std::max(largest, radius);
    for (int i = 0; i < kSweep && !game_.mechanic->own_places(); ++i)
      spots_.push_back(See("ring",
                           QV::DotRotationManager::CalculateNewPosition(
                               ring->object().world_position(),
                               360.0f / kSweep * static_cast<float>(i) * engine::kDegrees, ring->radius),
                           radius));
  }
  for (const engine::Object* line : game_.lines_view->children())
    if (line->name() == "GV_Loop" || line->name().starts_with("EK_Orbit"))
      for (const Vec3 at : line->find<engine::Line>()->points) spots_.push_back(See(line->name(), at, largest));
}

void Eyes::Collect_Maze() {
  for (const engine::Object* piece : game_.lines_view->children())
    if (const auto wall = piece->find<engine::Line>(); wall && piece->name() == "ZE_Wall")
      for (const Vec3 at : wall->points) spots_.push_back(See(piece->name(), at, wall->width * wall->start_width / 2));
    else if (const auto marker = piece->find<engine::Sprite>(); marker && piece->name().starts_with("ZE_Stop"))
      spots_.push_back(See(piece->name(), piece->world_position(), marker->world_radius()));
}

void Eyes::Collect_Climb() {
  for (const auto& line : game_.dot_parent->all_in_children<engine::Line>()) {
    if (line->object().name() != "Gear_Piece") continue;
    const bool runs_on = line->object().parent()->name().ends_with("_Bar");
    for (const Vec3 at : line->points) {
      const float half = line->width * line->start_width / 2;
      const Spot& spot = spots_.emplace_back(See("Gear_Piece", line->object().ToWorld(at), half));
      if (!runs_on) Judge_Side(spot);
    }
  }
}

void Eyes::Judge_Side(const Spot& spot) {
  Miss("off the side", spot.name, kSides - (spot.at.x - spot.radius));
  Miss("off the side", spot.name, spot.at.x + spot.radius - (engine::Screen::canvas().x - kSides));
}

void Eyes::Judge_Sides() {
  const Vec2 canvas = engine::Screen::canvas();
  for (const Spot& spot : spots_) {
    Judge_Side(spot);
    if (game_.jj2_row.Mechanic == Kind::VV) continue;
    Miss("below the screen", spot.name, spot.radius - spot.at.y);
    Miss("above the screen", spot.name, spot.at.y + spot.radius - canvas.y);
  }
}

engine::Box2 Eyes::Ink_Of(const engine::Text& text) const {
  const engine::Box2 ink = text.ink();
  const auto seen = [&](Vec2 at) {
    return Vec2(camera_.WorldToScreen(text.object().ToWorld(at))) * (1 / engine::Screen::pixels_per_unit());
  };
  const Vec2 low = seen({ink.x, ink.y}), high = seen({ink.x + ink.width, ink.y + ink.height});
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

// Words that stand beside their dot must lie on none, nor where one will come by, nor on one another.
void Eyes::Judge_Signs() {
  std::vector<std::pair<std::string, engine::Box2>> signs;
  for (const auto& text : game_.dot_parent->all_in_children<engine::Text>()) {
    const engine::Object& object = text->object();
    const auto disc = object.parent()->find<engine::Sprite>();
    if (!text->running() || !disc || engine::Length(Vec2(object.position())) < disc->size.x / 2) continue;
    const engine::Box2 ink = Ink_Of(*text);
    const float right = ink.x + ink.width, top = ink.y + ink.height;
    Miss("off the side", object.name(), std::max(kSides - ink.x, right - (engine::Screen::canvas().x - kSides)));
    for (const Spot& ball : spots_) {
      const Vec2 nearest{std::clamp(ball.at.x, ink.x, right), std::clamp(ball.at.y, ink.y, top)};
      Miss("on " + ball.name, object.name(), ball.radius - engine::Distance(ball.at, nearest));
    }
    for (const auto& [name, other] : signs)
      Miss("on " + name, object.name(),
           std::min({right - other.x, other.x + other.width - ink.x, top - other.y, other.y + other.height - ink.y}));
    signs.emplace_back(object.name(), ink);
  }
}

// As far as they are shown.
std::vector<Spot> Eyes::With_Those_That_Wait() const {
  std::vector<Spot> spots = spots_;
  for (const engine::Object* dot : Later(game_))
    if (const auto disc = dot->find<engine::Sprite>(); dot->active() && !dot->gone() && disc->tint.a > 0)
      spots.push_back(See(dot->name(), dot->world_position(), disc->world_radius()));
  return spots;
}

void Eyes::Judge_Cards() {
  const std::vector<Spot> spots = With_Those_That_Wait();
  const float unit = engine::Screen::pixels_per_unit();
  for (const auto& card : {game_.hud->instruction_card.ref(), game_.hud->time_card.ref()}) {
    if (!card->active_self()) continue;
    if (game_.jj2_row.Mechanic == Kind::VV && card == game_.hud->time_card.ref())
      continue;  // the climb comes down to it
    const engine::Box2 box = card->find<engine::Rect>()->on_screen();
    const float middle = engine::Screen::canvas().x / 2, half = box.width / unit / 2, low = box.y / unit,
                high = low + box.height / unit;
    for (const Spot& spot : spots) {
      const float beside = std::fabs(spot.at.x - middle) - half;
      if (beside >= spot.radius || spot.at.y - spot.radius >= high) continue;
      Miss("under " + card->name(), spot.name, std::min(spot.at.y + spot.radius - low, spot.radius - beside));
    }
  }
}

// Its own words, as they stand when they come nearest to the board.
void Eyes::Judge_Hint() {
  const auto hint = game_.hud->first_try_instruct.ref();
  if (!hint->active_self()) return;
  const auto words = hint->find<engine::Text>();
  const float unit = 1 / engine::Screen::pixels_per_unit(), half = words->PreferredWidth(words->text()) / 2;
  const Vec2 middle = hint->find<engine::Rect>()->on_screen().centre() * unit;
  for (const Spot& spot : spots_) {
    const Vec2 nearest{std::clamp(spot.at.x, middle.x - half, middle.x + half),
                       std::min(spot.at.y, middle.y + words->style.size / 2)};
    Miss("on the hint", spot.name, spot.radius - engine::Distance(spot.at, nearest));
  }
}

// What the header tells is read: nothing comes by there, and no dot waits. Whoever zooms in brings long queues up to
// it.
void Eyes::Judge_Header() {
  if (game_.Players_Zoom() < 1) return;
  const float unit = 1 / engine::Screen::pixels_per_unit();
  const std::vector<Spot> below = With_Those_That_Wait();
  for (const auto& told : game_.hud->plus_object->parent()->all_in_children<engine::Renderer>()) {
    if (!told->running()) continue;
    const engine::Box2 box = told->object().find<engine::Rect>()->on_screen();
    const Vec2 low = Vec2{box.x, box.y} * unit, high = low + Vec2{box.width, box.height} * unit;
    for (const Spot& spot : below) {
      const Vec2 nearest{std::clamp(spot.at.x, low.x, high.x), std::clamp(spot.at.y, low.y, high.y)};
      Miss("on " + told->object().name(), spot.name, spot.radius - engine::Distance(spot.at, nearest));
    }
  }
}

// Where one chooses what fires. Dots of one ring are one choice.
void Eyes::Judge_Fingers() {
  const auto outlook = player::Look(game_, {});
  if (!outlook) return;
  std::vector<Spot> taps;
  for (const auto& choice : outlook->choices)
    taps.push_back(See("", {static_cast<float>(choice.x), static_cast<float>(choice.y)}, 0));
  for (std::size_t i = 0; i < taps.size(); ++i)
    for (std::size_t j = 0; j < i; ++j)
      if (const float apart = engine::Distance(taps[i].at, taps[j].at); apart > 0)
        Miss("too close", std::to_string(j) + "-" + std::to_string(i), kFingertip * asked_ - apart);
}

std::vector<std::string> Eyes::Look() {
  Collect();
  Collect_Sweeps();
  Collect_Maze();
  Judge_Sides();
  Judge_Header();
  Collect_Climb();  // its coloured pieces come down through the header
  Judge_Signs();
  Judge_Cards();
  Judge_Hint();
  Judge_Fingers();
  std::vector<std::string> told;
  for (const auto& [what, by] : missing_) told.push_back(what + " by " + std::to_string(std::lround(by)));
  return told;
}

}  // namespace

bool Can_Be_Tapped(QV::DotGameManager& game, engine::Vec2 on_board) {
  const auto pieces = Pieces(game);
  const auto tapped = std::ranges::find_if(pieces, [&](const Piece& piece) {
    return engine::Distance(Vec2(piece.what->world_position()), on_board) < kSamePlace;
  });
  return tapped == pieces.end() || engine::SeenShare(*game.View_Camera(), *tapped->drawn) >= kLeastShare;
}

std::vector<std::string> Look_Around(QV::DotGameManager& game) {
  auto& [attempt, noticed] = Remembered();
  if (std::exchange(attempt, game.id()) != game.id()) noticed.clear();
  std::vector<std::string> hidden;
  for (const auto& [what, drawn] : Pieces(game)) {
    if (noticed.contains(what->id())) continue;
    if (engine::SeenShare(*game.View_Camera(), *drawn) >= kLeastShare)
      noticed.insert(what->id());
    else if (!Comes_Nearer(game, *what))
      hidden.push_back(what->name());
  }
  return hidden;
}

bool Noticed(const engine::Object& piece) { return Remembered().noticed.contains(piece.id()); }

std::vector<std::string> Out_Of_Sight(QV::DotGameManager& game) { return Eyes(game).Look(); }

}  // namespace player
