#include "game/mechanics/volley.h"

#include <algorithm>

#include "core/preferences.h"
#include "core/reliability.h"
#include "core/vibration_manager.h"
#include "engine/engine.h"
#include "game/dot_game_manager.h"
#include "game/outcome/outcome.h"

namespace QV {
namespace {

constexpr float kShortestAdvance = 0.05f;

bool Holds(const std::vector<VolleyMechanic::Shot>& shots, const Ref<engine::Object>& dot) {
  return std::ranges::find(shots, dot, &VolleyMechanic::Shot::dot) != shots.end();
}

}  // namespace

std::string VolleyMechanic::Site(const char* step) const {
  return "DotGameManager." + std::string(Policy::JJ2Ladder::NameOf(kind())) + "_" + step;
}

// --- the queues

void VolleyMechanic::Set_Queues(Policy::VolleyQueues level) {
  level_queues = std::move(level);
  queues.assign(level_queues.queues.size(), {});
  in_flight.assign(queues.size(), {});
  game.totalDots = level_queues.Dots();
}

std::vector<int> VolleyMechanic::Fired() const {
  std::vector<int> fired;
  for (std::size_t i = 0; i < queues.size(); ++i)
    fired.push_back(std::max(0, level_queues.queues[i].count - static_cast<int>(queues[i].size())));
  return fired;
}

void VolleyMechanic::Create_Queues() { Queue_Up(std::vector<int>(queues.size())); }

std::vector<Reach> VolleyMechanic::In_Reach() const {
  auto reach = Rings_In_Reach();
  for (const auto& queue : queues)
    if (!queue.empty()) reach.push_back(Disc(*queue.front()));
  return reach;
}

void VolleyMechanic::Queue_Up(const std::vector<int>& fired) {
  engine::Guard(Site("Create_Queues").c_str(), [&] {
    const int last_queue = Last_Queue(fired);
    for (int queue = 0; queue < static_cast<int>(queues.size()); ++queue) {
      const int all = level_queues.queues[queue].count;
      for (int number = fired[queue]; number < all; ++number) {
        const int behind = all - number;
        engine::Object& dot = game.Queue_Dot(Place(queue, level_queues.SlotsBack(queue, number, fired)), behind,
                                             queue == last_queue && behind == 1);
        Dress(dot, queue, number);
        queues[queue].emplace_back(dot);
      }
    }
  });
}

// The queue whose last dot stands furthest back.
int VolleyMechanic::Last_Queue(const std::vector<int>& fired) const {
  int furthest = -1, found = -1;
  for (int queue = 0; queue < static_cast<int>(queues.size()); ++queue) {
    const int last = level_queues.queues[queue].count - 1;
    if (last < fired[queue]) continue;
    const int back = level_queues.SlotsBack(queue, last, fired);
    if (back > furthest) furthest = back, found = queue;
  }
  return found;
}

void VolleyMechanic::Clear_Queues() {
  game.Clear_Queue();
  for (auto& queue : queues) queue.clear();
  for (Dot& dot : in_flight) dot = {};
}

// Late, so that a queue which runs round a corner does not push into the dot that has just left it.
void VolleyMechanic::Advance(int queue, float seconds, const std::vector<int>& fired) {
  int number = fired[queue];
  for (const Dot& dot : queues[queue]) {
    const int back = level_queues.SlotsBack(queue, number++, fired);
    engine::Cancel(dot);
    if (dot) engine::Tween::Move(dot, Place(queue, back), seconds).Ease(engine::Ease::InQuad);
  }
}

// --- choosing

bool VolleyMechanic::Flying() const {
  return std::ranges::any_of(in_flight, [](const Dot& dot) { return static_cast<bool>(dot); });
}

std::vector<int> VolleyMechanic::Next_Volley() const {
  return Flying() ? std::vector<int>() : level_queues.NextVolley(Fired());
}

Press VolleyMechanic::Touched(const Tap& tap) {
  firing = Volley_For(tap);
  return firing.empty() ? Press::Ignored : Press::Shot;
}

void VolleyMechanic::Choose_By_Key(std::span<const engine::Key> keys) {
  if (!level_queues.choose || !engine::Device::Get().development_build) return;
  const auto pressed = std::ranges::find_if(keys, engine::Input::KeyPressed);
  if (pressed == keys.end()) return;
  key_choice = static_cast<int>(pressed - keys.begin());
  game.Touched(true);
  key_choice = -1;
}

// --- firing and landing

void VolleyMechanic::Fire(const Tap&) {
  engine::Guard(Site("Fire").c_str(), [&] {
    game.Shot_Audio();
    game.qvP->qv_vibration_manager->Dot_Shot();
    game.Apply_Tap_Modifiers();
    game.Hide_First_Hint();
    game.Capture_Pre_Shot_State();
    volley.clear();
    volley_pending = 0;
    const float seconds = Next_Flight_Seconds();
    for (const int queue : firing) Send(queue, seconds);

    const std::vector<int> fired = Fired();
    for (int queue = 0; queue < static_cast<int>(queues.size()); ++queue)
      if (!level_queues.choose || std::ranges::find(firing, queue) != firing.end())
        Advance(queue, std::max(seconds, kShortestAdvance), fired);
  });
}

float VolleyMechanic::Next_Flight_Seconds() {
  if (flight_alt <= 0) return game.moveInTime;
  pace_alt = !pace_alt;
  return pace_alt ? game.moveInTime : flight_alt;
}

void VolleyMechanic::Send(int queue, float seconds) {
  if (queues[queue].empty()) return;
  const Dot dot = queues[queue].front();
  queues[queue].erase(queues[queue].begin());
  std::erase(game.dot_queue, dot);
  if (!dot) return;
  engine::Cancel(dot);
  if (volley.empty()) game.Shot_Streak(dot);
  volley.push_back({dot, queue});
  volley_pending += 1;
  in_flight[queue] = game.last_shot_dot = dot;
  Fly(dot, queue, seconds, [this, dot, queue] { Arrived(dot, queue); });
}

void VolleyMechanic::Fly(const Dot& dot, int queue, float seconds, std::function<void()> arrived) {
  engine::Tween::Move(dot, Entry(queue), seconds).Then(std::move(arrived));
}

// A landing that goes wrong still counts: the level could not be finished without it.
void VolleyMechanic::Arrived(const Dot& dot, int queue) {
  in_flight[queue] = {};
  if (game.game_over) return;
  engine::Guard(Site("Dot_Arrived").c_str(), [&] { Land(dot, queue); });
  game.Dot_Landed(dot);
}

void VolleyMechanic::Counted(const Dot& dot) {
  if (In_Volley(dot)) volley_pending -= 1;
}

// --- after a contact

bool VolleyMechanic::In_Volley(const Dot& dot) const { return Holds(volley, dot); }

std::vector<VolleyMechanic::Shot> VolleyMechanic::Gives_Back(const Dot& a, const Dot& b) const {
  return volley_pending > 0 && (In_Volley(a) || In_Volley(b)) ? volley : std::vector<Shot>();
}

void VolleyMechanic::Collided(engine::Object& a, engine::Object& b) {
  given_back = Gives_Back(a, b);
  const auto shot = [&](const Dot& dot) { return In_Volley(dot) || Holds(given_back, dot); };
  if (shot(a))
    game.last_shot_dot = a, game.collided_last_dot = b;
  else if (shot(b))
    game.last_shot_dot = b, game.collided_last_dot = a;
  if (!given_back.empty())
    for (int queue = 0; queue < static_cast<int>(queues.size()); ++queue)
      if (in_flight[queue] && !Holds(given_back, in_flight[queue])) given_back.push_back({in_flight[queue], queue});
  Clean_Up();
}

// What goes back leaves its ring and stands in a new queue. All else that has landed counts.
void VolleyMechanic::Retry() {
  std::vector<int> fired = Fired();
  for (const Shot& shot : given_back) {
    fired[shot.queue] = std::max(0, fired[shot.queue] - 1);
    if (shot.dot) game.Ring_Of(*shot.dot)->Take_Back(shot.dot);
    engine::Destroy(shot.dot);
  }
  given_back.clear();
  volley.clear();
  volley_pending = 0;
  game.Cut_Shot_Streak();
  Turn_Back();
  for (const auto& ring : game.rings) ring->Reset_KK_Blank_Scales();
  Clear_Queues();
  Queue_Up(fired);
  game.totalDots = static_cast<int>(game.dot_queue.size());
  game.outcome->Resume_Play();
}

void VolleyMechanic::Restart() {
  Mechanic::Restart();
  Start_Pulse();
}

void VolleyMechanic::Turn_Back() { game.Restore_Pre_Shot_State(); }

// --- the rings' own dots swell and shrink

void VolleyMechanic::Start_Pulse() {
  Clean_Up();
  pulse_swollen = false;
  if (pulse_every > 0) game.Repeat("Pulse_Blanks", pulse_every, [this] { Pulse_Blanks(); });
}

void VolleyMechanic::Clean_Up() { game.CancelTimer("Pulse_Blanks"); }

void VolleyMechanic::Pulse_Blanks() {
  if (game.game_over) return;
  engine::Guard(Site("Pulse_Blanks").c_str(), [&] {
    pulse_swollen = !pulse_swollen;
    for (const auto& ring : game.rings) ring->Pulse_KK_Blanks(pulse_swollen);
  });
}

}  // namespace QV
