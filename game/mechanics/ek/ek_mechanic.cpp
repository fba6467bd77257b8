// Orbits as they are played: the clock that all places follow, flights and landings, and what a retry takes back.
#include "game/mechanics/ek/ek_mechanic.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "core/reliability.h"
#include "engine/engine.h"
#include "game/dot_game_manager.h"
#include "game/mechanics/ek/rules/ek_board.h"
#include "game/mechanics/ek/rules/ek_orbits.h"
#include "game/mechanics/would_meet.h"
#include "game/pulse.h"
#include "game/sticks.h"

namespace QV {
namespace {

using Policy::EKBoard, Policy::EKDifficulty, Policy::EKOrbits;

constexpr double kFlightSeconds = 0.1f, kOnTime = 1e-9;  // seconds
constexpr double kSetBack = 1;                           // a retry begins so much earlier
constexpr engine::Key kNumbers[] = {engine::Key::One, engine::Key::Two, engine::Key::Three, engine::Key::Four};

}  // namespace

void EKMechanic::Update() {
  Choose_By_Key(std::span(kNumbers).first(std::min(std::size(kNumbers), queues.size())));
  ek_clock += QVFrameSmooth::Rotation_Dt(game.qvP);
  Fly_On();
  Place_Riders();
  EK_Draw_Guides();
}

// --- choosing

std::vector<int> EKMechanic::Volley_For(const Tap& tap) const {
  if (!ek_level.Choose) return Next_Volley();
  const int feed = Flying() ? -1 : Feed_Meant(tap);
  return feed < 0 ? std::vector<int>() : std::vector<int>{feed};
}

int EKMechanic::Feed_Meant(const Tap& tap) const {
  const auto waits = [this](int feed) { return !queues[feed].empty(); };
  if (key_choice >= 0 && waits(key_choice)) return key_choice;
  if (!tap.keyboard && tap.pointer) {
    const engine::Vec3 at = game.camera_obj->ScreenToWorld(*tap.pointer) - ek_origin;
    return EKBoard::Area(ek_level, at.x, at.y, Fired());
  }
  for (int feed = 0; feed < static_cast<int>(queues.size()); ++feed)
    if (waits(feed)) return feed;
  return -1;
}

// --- flying and landing

void EKMechanic::Fly(const Dot& /*dot*/, int feed, float /*seconds*/, std::function<void()> arrived) {
  ek_volley_clock = ek_clock;
  arrivals[feed] = std::move(arrived);
}

// Where the orbit will be once the dot is there, whatever the frames between.
engine::Vec3 EKMechanic::Entry(int feed) const {
  const double angle = ek_level.Feeds.at(feed).Angle, theta = ek_turn.At(ek_volley_clock + kFlightSeconds);
  return EK_Point(EKOrbits::RadiusAt(ek_level, EKOrbits::TargetAt(ek_level, angle, theta), angle, theta), angle);
}

void EKMechanic::Fly_On() {
  const double flown = (ek_clock - ek_volley_clock) / kFlightSeconds;
  const bool there = ek_clock >= ek_volley_clock + kFlightSeconds - kOnTime;
  for (int feed = 0; feed < static_cast<int>(queues.size()); ++feed) {
    const Dot dot = in_flight[feed];
    if (dot && !there)
      dot->set_world_position(engine::Mix(Place(feed, 0), Entry(feed), static_cast<float>(flown)));
    else if (dot)
      std::exchange(arrivals[feed], nullptr)();
  }
}

void EKMechanic::Land(const Dot& dot, int feed) {
  const double angle = ek_level.Feeds.at(feed).Angle, theta = ek_turn.At(ek_volley_clock + kFlightSeconds);
  const int orbit = EKOrbits::TargetAt(ek_level, angle, theta);
  auto& ring = *game.dot_rotation_manager;
  game.dot_line_manager->AddDot(dot, true);
  ring.Join_At(dot, static_cast<float>(angle) * engine::kDegrees);
  ek_dots.push_back({dot, orbit, angle - ek_level.SpinOf(orbit) * theta, feed, ek_landings++, ring.Get_Dot_Info(dot)});
  EK_Move(ek_dots.back(), ek_turn.At(ek_clock));
}

void EKMechanic::Place_Riders() {
  const double theta = ek_turn.At(ek_clock);
  for (const Rider& rider : ek_dots) EK_Move(rider, theta);
}

// The ring's record tells the sticks and the pass where the dot is.
void EKMechanic::EK_Move(const Rider& rider, double theta) const {
  if (!rider.dot) return;
  const double deg = rider.a + ek_level.SpinOf(rider.orbit) * theta;
  const double radius = EKOrbits::RadiusAt(ek_level, rider.orbit, deg, theta);
  rider.dot->set_world_position(EK_Point(radius, deg));
  if (!rider.info) return;
  rider.info->angle = static_cast<float>(std::fmod(deg, 360)) * engine::kDegrees;
  rider.info->radius = static_cast<float>(radius);
}

// --- a contact, and what a retry takes back

const EKMechanic::Rider* EKMechanic::Riding(const Dot& dot) const {
  const auto found = std::ranges::find(ek_dots, dot, &Rider::dot);
  return found == ek_dots.end() ? nullptr : &*found;
}

// Set back in time, dots that a retry has kept may stand where others have come from since.
bool EKMechanic::Contact(engine::Object& own, engine::Object& other) {
  if (ek_clock >= peace_until) return false;
  const auto was_there = [this](const Dot& dot) {
    const Rider* rider = Riding(dot);
    return rider && rider->order < peace_order;
  };
  return was_there(own) && was_there(other);
}

// The last volley, also when all of it has landed; of two older dots the one that came later.
std::vector<VolleyMechanic::Shot> EKMechanic::Gives_Back(const Dot& a, const Dot& b) const {
  if (In_Volley(a) || In_Volley(b)) return volley;
  const Rider *one = Riding(a), *two = Riding(b);
  const Rider* later = !one || (two && two->order >= one->order) ? two : one;
  if (!later || later->order < 0) return {};
  return {{later->dot, later->feed}};
}

void EKMechanic::Collided(engine::Object& a, engine::Object& b) {
  VolleyMechanic::Collided(a, b);
  turned_back_from = In_Volley(a) || In_Volley(b) ? ek_volley_clock : ek_clock;
  if (!given_back.empty()) Give_Back_What_Would_Meet();
}

void EKMechanic::Give_Back_What_Would_Meet() {
  std::vector<Rider> stay;
  for (const Rider& rider : ek_dots)
    if (rider.dot && std::ranges::find(given_back, rider.dot, &Shot::dot) == given_back.end()) stay.push_back(rider);
  const auto place = [this](const Rider& rider, double clock) {
    const double theta = ek_turn.At(clock), deg = rider.a + ek_level.SpinOf(rider.orbit) * theta;
    return EK_Point(EKOrbits::RadiusAt(ek_level, rider.orbit, deg, theta), deg);
  };
  const auto radius = [](const Rider& rider) { return std::max(rider.swollen, Radius_Of(rider.dot)); };
  const double till = std::max(ek_clock, turned_back_from - kSetBack + kGivenLife);
  while (const Rider* doomed = Would_Meet(stay, ek_clock, till, radius, place)) {
    given_back.push_back({doomed->dot, doomed->feed});
    stay.erase(stay.begin() + (doomed - stay.data()));
  }
}

void EKMechanic::Turn_Back() {
  std::erase_if(ek_dots, [](const Rider& rider) { return !rider.dot; });
  peace_until = ek_clock;
  peace_order = ek_landings;
  const double to = std::max(0.0, turned_back_from - kSetBack);
  if (game.timeLimit)
    game.countdown =
        std::min(game.countdown + static_cast<float>(ek_clock - to), static_cast<float>(ek_level.TimeLimit));
  ek_clock = to;
  Place_Riders();
  EK_Draw_Guides();
}

}  // namespace QV
