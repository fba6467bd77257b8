#pragma once
#include <vector>

#include "engine/draw.h"

namespace QV {

// For boards whose places follow from a clock: one mistake may have made several pairs that meet, and a board that is
// given back must live for a while if nobody touches it.
inline constexpr double kGivenLife = 2.1;  // seconds

// Below 0: there is no dot.
inline float Radius_Of(const Ref<engine::Object>& dot) {
  const auto disc = dot ? dot->find<engine::Sprite>() : nullptr;
  return disc ? disc->world_radius() : -1;
}

// The first rider that would meet one that came before it; null: none will. Riders stand in the order in which they
// came, those with an order below 0 from the start. `radius` answers the largest that a rider will have, `place` where
// it is at a clock.
template <class Rider, class Radius, class Place>
const Rider* Would_Meet(const std::vector<Rider>& riders, double from, double till, const Radius& radius,
                        const Place& place) {
  constexpr double kStep = 1 / 120.0;
  std::vector<engine::Vec3> at(riders.size());
  std::vector<float> radii;
  for (const Rider& rider : riders) radii.push_back(radius(rider));
  for (double clock = from; clock <= till; clock += kStep)
    for (std::size_t i = 0; i < riders.size(); ++i) {
      at[i] = place(riders[i], clock);
      for (std::size_t k = 0; k < i && riders[i].order >= 0 && radii[i] >= 0; ++k)
        if (radii[k] >= 0 && engine::Distance(at[i], at[k]) < radii[i] + radii[k]) return &riders[i];
    }
  return nullptr;
}

}  // namespace QV
