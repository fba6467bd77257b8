/*
 * Reads and writes a few stored player choices, saving each one as soon as it is set.
 */
#include "game/player_settings.h"

#include "core/stored.h"

namespace QV {
namespace {

constexpr Stored<int> kView3D{"view_3d", 1}, kLeftHand{"left_hand_mode"};
constexpr Stored<std::string> kRoundsTold{"plus_about_view"};

// V is separate from T so that a bool or a literal converts to the stored type: true is kept as 1,
// which the getters compare with.
template <class T, class V>
void Keep(const Stored<T>& setting, const V& value) {
  setting.Set(value);
  setting.Save();
}

}  // namespace

bool QVPlayerSettings::View_3D() { return kView3D.Get() == 1; }
void QVPlayerSettings::Set_View_3D(bool on) { Keep(kView3D, on); }
bool QVPlayerSettings::Left_Handed() { return kLeftHand.Get() == 1; }
void QVPlayerSettings::Set_Left_Handed(bool left) { Keep(kLeftHand, left); }
bool QVPlayerSettings::Knows_Rounds() { return kRoundsTold.Get() == "yes"; }
void QVPlayerSettings::Note_Rounds_Told() { Keep(kRoundsTold, "yes"); }

}  // namespace QV
