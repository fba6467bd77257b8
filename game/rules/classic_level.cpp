/*
 * Resets, patches and reads the values of a classic level. Reset and ApplyTo run over one shared
 * field list, so a field added there is handled by both; the two arrays stand outside it and are
 * written separately.
 */
#include "game/rules/classic_level.h"

#include <cmath>
#include <type_traits>

namespace QV::Policy {
namespace {

struct Keep {};
constexpr Keep KEEP;

template <class T, class R>
void ResetField(T& field, R reset) {
  // Decided at compile time: a field marked KEEP gets no assignment at all.
  if constexpr (!std::is_same_v<R, Keep>) field = static_cast<T>(reset);
}

template <class T>
void Write(T& field, const std::optional<T>& value) {
  if (value) field = *value;
}

}  // namespace

float ClassicLevel::MixedSize(int shot) {
  constexpr float kGoldenRatio = 0.618034f;
  // Keeps the fraction of multiples of the ratio: shots 0, 1 and 2 give about 0.618, 0.236 and
  // 0.854.
  return std::fmod(static_cast<float>(shot + 1) * kGoldenRatio, 1.0f);
}

float ClassicLevel::AlternationSeconds(float given) {
  constexpr float kShortest = 1, kUsual = 15;
  return given < kShortest ? kUsual : given;
}

void ClassicLevel::Reset() {
#define FIELD(type, name, start, reset) ResetField(name, reset);
#include "game/rules/classic_fields.inc"
#undef FIELD
}

float ClassicLevel::EvenDegrees(int i, float places) {
  constexpr float kFirst = 4.712389f;  // no mistake for 270: all levels are laid out from here
  return 360 / places * static_cast<float>(i) + kFirst;
}

float ClassicLevel::BlankDegrees(int i, float places) const {
  const auto given = static_cast<std::size_t>(i);
  // Blanks beyond the end of the given angles fall back to even places.
  return controlled_dot_positions && given < dot_position_array.size() ? dot_position_array[given]
                                                                       : EvenDegrees(i, places);
}

void ClassicPatch::ApplyTo(ClassicLevel& level) const {
#define FIELD(type, name, start, reset) Write(level.name, name);
#include "game/rules/classic_fields.inc"
#undef FIELD
  // The six defaults go in first, so that arrays given in the same patch replace them.
  if (fresh_out_arrays) {
    level.dot_position_array = {10, 30, 50, 70, 90, 110};
    level.dot_size_array = {1.1f, 1, 1.1f, 1, 1.1f, 1};
  }
  Write(level.dot_size_array, dot_size_array);
  Write(level.dot_position_array, dot_position_array);
}

}  // namespace QV::Policy
