// The board of a thread level: what it is made of, and where everything stands in this frame.
#include <cmath>

#include "base/numbers.h"
#include "core/preferences.h"
#include "core/theme.h"
#include "engine/engine.h"
#include "game/board_pieces.h"
#include "game/dot_game_manager.h"
#include "game/mechanics/thread/thread_mechanic.h"
#include "game/outcome/dot_light_dark_manager.h"
#include "game/outcome/game_hud.h"
#include "game/outcome/iso_view.h"
#include "game/pulse.h"
#include "game/sticks.h"

namespace QV {
namespace {

using Policy::Text, Policy::ThreadBoard, Policy::ThreadRun;
using Kind = Policy::ThreadLadder::Kind;

constexpr float kScale = 1 / DotGameManager::kDotRadius;  // of a dot with a radius of 1
constexpr float kContact = 0.05f;                         // radius
constexpr float kRest = 0.5025f;                          // of the ring that the player joins at the end
constexpr float kMilestoneSeconds = 4;
constexpr float kHubMove = 0.25f;  // seconds from one goal to the next
constexpr int kCorners = 48;       // of a ring

constexpr int kWays = -2, kBars = -1;  // sorting orders
constexpr float kWayWidth = 0.03f, kGoalWidth = 0.04f, kBarWidth = 0.08f, kThreadWidth = 0.05f;
constexpr float kWayInk = 0.22f, kGoalInk = 0.35f, kBarInk = 0.85f, kWallInk = 0.9f, kLooseInk = 0.3f;
constexpr float kOpenInk = 0.18f, kWarnInk = 0.55f;  // of a blinking peg, open and about to close
constexpr double kWarning = 0.4;                     // seconds

bool Swings(const Policy::ThreadLadder::Part& part) { return part.Period > 0 && (part.DX != 0 || part.DY != 0); }

void Tint(engine::Line& line, engine::Colour colour) { line.start_colour = line.end_colour = colour; }

}  // namespace

void ThreadMechanic::Prepare(int source) {
  thread_board.emplace(Policy::ThreadLadder::For(source));
  const auto& level = thread_board->Level;
  thread_run = ThreadRun::Begin(level);
  game.totalDots = thread_board->Goals();
  game.currentSpeed = 0;  // the ring serves the pass alone
  game.radius = kRest;
  game.moveInTime = 0.1f;
  if (const auto hint = game.hud->first_try_instruct->find_in_children<engine::Text>(true))
    hint->set_text("DRAG TO MOVE");
  if (!level.Card.empty())
    game.hud->Set_Instruction_Card(level.Card, level.CardIsMilestone ? kMilestoneSeconds : 0, level.CardIsMilestone);
}

engine::Vec3 ThreadMechanic::Thread_World(double x, double y) const {
  return thread_origin + engine::Vec3(static_cast<float>(x), static_cast<float>(y));
}

void ThreadMechanic::Build(bool /*retrying*/) {
  engine::Guard("DotGameManager.Create_Thread_Level", [this] {
    game.Start_Rings();
    thread_origin = {game.camera_obj->object().position().x, 0, game.centre_dot->world_position().z};
    Thread_Frame();
    Make_Hub();
    const auto parts = static_cast<std::size_t>(thread_board->Count());
    thread_pegs.resize(parts);
    thread_tracks.resize(parts);
    thread_bars.resize(parts);
    for (int part = 0; part < thread_board->Count(); ++part) Make_Part(part);
    Make_Goal_Rings();
    Make_Player();
    Thread_Show_Medal();
    if (!game.Knows_Lesson()) game.hud->First_Levels_Instruct();
    Start_Pulse();
    Thread_Track();
  });
}

std::vector<Reach> ThreadMechanic::In_Reach() const {
  constexpr double kWatched = 8, kStep = 0.25;  // seconds
  std::vector<Reach> reach{Disc(*thread_dot)};
  const auto add = [&](Point at, double radius) {
    reach.push_back({Thread_World(at.x, at.y), static_cast<float>(radius)});
  };
  for (double t = 0; t < kWatched; t += kStep) {
    for (int g = 0; g < thread_board->Goals(); ++g) add(thread_board->Goal(g, t), ThreadRun::kGoalReach);
    for (int p = 0; p < thread_board->Count(); ++p)
      for (int k = 0; k < thread_board->Items(p); ++k)
        if (t == 0 || !thread_board->IsStill(p, k)) add(thread_board->Peg(p, k, t), ThreadBoard::kPeg);
  }
  for (const double x : {ThreadRun::kLeft, ThreadRun::kRight})
    for (const double y : {ThreadRun::kBottom, ThreadRun::kTop}) add({x, y}, reach.front().radius);
  return reach;
}

// The flat camera fits the whole run already.
float ThreadMechanic::closest() const { return QVIsoView::Active ? 0.4f : 1; }

// As large as a goal, and on the first one.
void ThreadMechanic::Make_Hub() {
  engine::Object& hub = *game.centre_dot;
  const float radius = hub.find<engine::Sprite>()->world_radius(),
              factor = static_cast<float>(thread_board->GoalSize()) / radius;
  const engine::Vec3 scale = hub.scale();
  hub.set_scale({scale.x * factor, scale.y * factor, scale.z});
  game.centreRythmicPulse1->Rebase_Scale();
  const auto goal = thread_board->Goal(0, 0);
  hub.set_world_position(Thread_World(goal.x, goal.y));
}

void ThreadMechanic::Make_Part(int p) {
  const auto& part = thread_board->Parts[p];
  for (int k = 0; k < thread_board->Items(p); ++k) {
    const Point at = thread_board->Peg(p, k, 0);
    thread_pegs[p].emplace_back(Make_Untouchable_Dot(game, "Dot_Peg_" + Text(p + 1) + "_" + Text(k + 1),
                                                     Thread_World(at.x, at.y),
                                                     static_cast<float>(ThreadBoard::kPeg) * kScale));
  }
  const std::string way = "Thread_Track_" + Text(p + 1);
  if (part.Kind == Kind::Slider || (part.Kind == Kind::Goal && Swings(part))) {
    auto& line = Make_Board_Line(way, *game.lines_view, kWayWidth, kWays);
    line.points = {Thread_World(part.X - part.DX, part.Y - part.DY), Thread_World(part.X + part.DX, part.Y + part.DY)};
    thread_tracks[p] = line;
  } else if (part.Kind == Kind::Orbit) {
    thread_tracks[p] = Make_Ring(way, {part.X, part.Y}, thread_board->OrbitRadius(p, 0), kWayWidth);
  } else if (part.Kind == Kind::Spoke) {
    thread_tracks[p] = Make_Ring(way, {part.X, part.Y}, ThreadBoard::Reach(part).x + ThreadBoard::kPeg, kWayWidth);
    if (part.Count < 2) return;
    auto& bar = Make_Board_Line("Thread_Bar_" + Text(p + 1), *game.lines_view, kBarWidth, kBars);
    bar.points.resize(2);
    thread_bars[p] = bar;
  }
}

void ThreadMechanic::Make_Goal_Rings() {
  thread_goal_rings.resize(static_cast<std::size_t>(thread_board->Goals()));
  for (int g = 1; g < thread_board->Goals(); ++g)
    thread_goal_rings[g] =
        Make_Ring("Thread_Goal_" + Text(g + 1), thread_board->Goal(g, 0), thread_board->GoalSize(), kGoalWidth);
}

void ThreadMechanic::Make_Player() {
  auto& trail = Make_Board_Line("Thread_Trail", *game.lines_view, kThreadWidth, 0);
  trail.round_ends = true;
  thread_trail = trail;
  thread_contact = Make_Untouchable_Dot(game, "Dot_Contact", {}, kContact * kScale);
  thread_contact->find<engine::Sprite>()->set_enabled(false);
  thread_dot = Make_Untouchable_Dot(game, "Dot_Player", Thread_World(thread_run.X, thread_run.Y),
                                    static_cast<float>(ThreadBoard::kPlayer) * kScale);
  thread_dot->find<engine::Sprite>()->sorting_order = 1;
  game.dot_queue.push_back(thread_dot);  // taps count while there is something to play
  game.dot_queue_raw.push_back(thread_dot);
}

ThreadMechanic::Line ThreadMechanic::Make_Ring(std::string_view name, Point centre, double radius, float width) {
  auto& ring = Make_Board_Line(name, *game.lines_view, width, kWays);
  ring.loop = true;
  Lay_Ring(ring, centre, radius);
  return ring;
}

void ThreadMechanic::Lay_Ring(engine::Line& ring, Point centre, double radius) const {
  ring.points.resize(kCorners);
  for (int i = 0; i < kCorners; ++i) {
    const double angle = 360.0 * i / kCorners * engine::kDegrees;
    ring.points[i] = Thread_World(centre.x + std::cos(angle) * radius, centre.y + std::sin(angle) * radius);
  }
}

void ThreadMechanic::Thread_Show_Medal() {
  if (thread_medal || Goals_Left() != 1) return;
  engine::Guard("DotGameManager.Thread_Show_Medal", [this] { thread_medal = game.Medal_To_Win(); });
}

void ThreadMechanic::Start_Pulse() {
  game.centreRythmicPulse1->Begin(std::max(1, thread_board->Goals()), thread_booked);
}

// --- every frame

void ThreadMechanic::Thread_Track() {
  const engine::Colour ink = game.dot_line_manager->Stick_Colour();
  Track_Pegs(ink);
  Track_Lines(ink);
  engine::GuardOnce("DotGameManager.Thread_Track.goal", goal_reported, [this] { Track_Hub(); });
  Track_Player(ink);
  Paint();
}

void ThreadMechanic::Track_Pegs(engine::Colour ink) {
  const ThreadBoard& board = *thread_board;
  for (int p = 0; p < board.Count(); ++p) {
    const auto& part = board.Parts[p];
    for (int k = 0; k < static_cast<int>(thread_pegs[p].size()); ++k) {
      if (board.IsStill(p, k)) continue;
      engine::Object& peg = *thread_pegs[p][k];
      const Point at = board.Peg(p, k, thread_clock);
      peg.set_world_position(Thread_World(at.x, at.y));
      if (part.Kind != Kind::Blink) continue;
      const bool warns = part.Period <= 0 || part.Period * (1 - board.Phase01(p, thread_clock)) < kWarning;
      const bool solid = board.Solid(p, k, thread_clock);
      peg.find<engine::Sprite>()->colour = ink.WithAlpha(solid ? 1 : warns ? kWarnInk : kOpenInk);
    }
  }
}

void ThreadMechanic::Track_Lines(engine::Colour ink) {
  const ThreadBoard& board = *thread_board;
  for (int p = 0; p < board.Count(); ++p) {
    const auto& part = board.Parts[p];
    if (const auto& track = thread_tracks[p]) {
      Tint(*track, ink.WithAlpha(kWayInk));
      if (part.Kind == Kind::Orbit && Swings(part))
        Lay_Ring(*track, {part.X, part.Y}, board.OrbitRadius(p, thread_clock));
    }
    if (const auto& bar = thread_bars[p]) {
      Tint(*bar, ink.WithAlpha(kBarInk));
      bar->points = {thread_pegs[p].front()->world_position(), thread_pegs[p].back()->world_position()};
    }
  }
  for (int g = 1; g < board.Goals(); ++g) {
    engine::Line& ring = *thread_goal_rings[g];
    Tint(ring, ink.WithAlpha(kGoalInk));
    if (Swings(board.Parts[board.GoalPart(g)])) Lay_Ring(ring, board.Goal(g, thread_clock), board.GoalSize());
  }
}

void ThreadMechanic::Track_Hub() {
  engine::Object& hub = *game.centre_dot;
  if (thread_run.Goal < thread_board->Goals()) {
    const Point goal = thread_board->Goal(thread_run.Goal, thread_clock);
    if (thread_hub_blend < 1) thread_hub_blend = std::min(1.0f, thread_hub_blend + engine::Time::delta() / kHubMove);
    const float b = thread_hub_blend;
    const engine::Vec3 target = Thread_World(goal.x, goal.y);
    hub.set_world_position(b < 1 ? engine::Mix(thread_hub_from, target, b * b * (3 - 2 * b)) : target);
  }
}

void ThreadMechanic::Always() {
  if (thread_dot && game.qvP->level_failed) Paint();  // the ground has changed
}

void ThreadMechanic::Paint() {
  auto& colours = *game.board_colours;
  const engine::Colour goal = colours.Seen(Theme::kFailed);
  game.centre_dot->find<engine::Sprite>()->colour = goal;
  colours.Print_On(goal);
  Paint_Player(*thread_dot, colours.Seen(Theme::kActivated), thread_medal);
}

void ThreadMechanic::Track_Player(engine::Colour ink) {
  auto& points = thread_trail->points;
  points.clear();
  for (int i = 0; i < thread_run.TrailCount(); ++i) {
    const Point at = thread_run.TrailPoint(i);
    points.push_back(Thread_World(at.x, at.y));
  }
  points.push_back(Thread_World(thread_run.X, thread_run.Y));
  Tint(*thread_trail, ink.WithAlpha(thread_board->Level.TrailWall ? kWallInk : kLooseInk));
  if (!thread_joined) thread_dot->set_world_position(points.back());
}

std::vector<ThreadMechanic::Dot> ThreadMechanic::Loose_Dots() const {
  std::vector<Dot> dots;
  for (const auto& pegs : thread_pegs) dots.insert(dots.end(), pegs.begin(), pegs.end());
  return dots;
}

}  // namespace QV
