#include "game/mechanics/ek/rules/ek_ladder.h"

#include <algorithm>
#include <cmath>

#include "game/mechanics/ek/rules/ek_board.h"

namespace QV::Policy {
namespace {

using Level = EKLadder::Level;

constexpr EKLadder::Spec kByHand[] = {
#include "game/mechanics/ek/rules/ek_by_hand.inc"
};
constexpr EKLadder::Spec kDesigned[] = {
#include "game/mechanics/ek/rules/ek_table.inc"
};

bool OffAxis(const EKLadder::Feed& feed) {
  const float past = std::fmod(std::fmod(feed.Angle, 90.0f) + 90, 90.0f);
  return past > 0.01f && past < 89.99f;
}

}  // namespace

std::span<const EKLadder::Spec> EKLadder::ByHandRows() { return kByHand; }
std::span<const EKLadder::Spec> EKLadder::DesignedRows() { return kDesigned; }

EKLadder::Orbit EKLadder::O(float radius, float flat, float tilt, float spin, std::vector<float> blanks,
                            std::vector<float> blankSizes) {
  return {radius, flat, tilt, spin, std::move(blanks), std::move(blankSizes)};
}

EKLadder::Feed EKLadder::Q(float angle, int count, float lay, float size, std::string_view slots) {
  return {angle, lay, count, size, std::string(slots)};
}

Level EKLadder::Row(const Spec& s) {
  Level l = LevelOf<Level>(s);
  for (std::size_t k = 0; k < std::size(s.orbits) && s.orbits[k].radius > 0; ++k) {
    const auto& o = s.orbits[k];
    l.Orbits.push_back(O(o.radius, o.flat, o.tilt, o.spin, s.blanks[k], s.blankSizes[k]));
  }
  for (const auto& f : s.feeds)
    if (f.count > 0) l.Feeds.push_back(Q(f.angle, f.count, f.lay, f.size, f.slots));
  if (l.Pattern.empty()) l.Pattern = "one";
  l.Mechanics = Tags(l);
  return l;
}

std::string EKLadder::Tags(const Level& l) {
  const auto orbit = [&](auto&& is) { return std::ranges::any_of(l.Orbits, is); };
  const auto feed = [&](auto&& is) { return std::ranges::any_of(l.Feeds, is); };
  const auto first_count = l.Feeds.empty() ? 0 : l.CountOf(0);
  const auto factor = [](const Feed& f) { return f.Size > 0 ? f.Size : 1; };
  return TagsOf({{l.Orbits.size() == 2, "two_orbits"},
                 {l.Orbits.size() == 3, "three_orbits"},
                 {l.Orbits.size() > 3, "four_orbits"},
                 {orbit([](const Orbit& o) { return !o.Blanks.empty(); }), "ring_dots"},
                 {orbit([](const Orbit& o) { return o.Flat > 0 && o.Flat < 1; }), "oval"},
                 {l.Precess != 0, "precess"},
                 {orbit([](const Orbit& o) { return o.Spin < 0; }), "counter"},
                 {l.Feeds.size() > 1, "more_queues"},
                 {feed(OffAxis), "angles"},
                 {feed([](const Feed& f) { return std::abs(f.Lay) > 0.01f; }), "bent"},
                 {l.Choose, "choose"},
                 {feed([&](const Feed& f) { return std::max(0, f.Count) != first_count; }), "uneven"},
                 {feed([&](const Feed& f) { return std::abs(factor(f) - factor(l.Feeds.front())) > 1e-4; }), "mixed"},
                 {l.Size >= 1.2499f, "big"},
                 {l.Size <= 0.8501f, "small"},
                 {l.SpeedVary > 0 && l.Surge, "surge"},
                 {l.SpeedVary > 0 && !l.Surge, "speed"},
                 {l.AlterEvery > 0, "alternate"},
                 {l.StopEvery > 0, "stop"},
                 {l.TimeLimit > 0, "clock"},
                 {l.PulseEvery > 0, "pulse"},
                 {l.Volleys().Gapped(), "gaps"}});
}

int Level::CountOf(int feed) const {
  return feed < 0 || feed >= static_cast<int>(Feeds.size()) ? 0 : std::max(0, Feeds[feed].Count);
}

double Level::FlatOf(int orbit) const {
  const float flat = orbit < 0 || orbit >= static_cast<int>(Orbits.size()) ? 1 : Orbits[orbit].Flat;
  return flat > 0 && flat < 1 ? flat : 1;
}

double Level::SpinOf(int orbit) const {
  const float spin = orbit < 0 || orbit >= static_cast<int>(Orbits.size()) ? 0 : Orbits[orbit].Spin;
  return spin == 0 ? 1 : spin;
}

VolleyQueues Level::Volleys() const {
  VolleyQueues volleys{{}, Choose};
  for (const Feed& feed : Feeds) volleys.queues.push_back({std::max(0, feed.Count), feed.Slots});
  return volleys;
}

}  // namespace QV::Policy
