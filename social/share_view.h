#pragma once
#include <optional>
#include <string>

#include "core/card_view.h"
#include "core/launch.h"
#include "progress/rules/share_cards.h"

namespace QV {

// Shows what will be sent, and where to.
class QVShareView final : public CardView {
 public:
  static Ref<engine::Object> Make();

  // What the next view takes over when it is first enabled; whoever sets them puts them back afterwards.
  static inline PerLaunch<int> Next_Surface = 4;
  static inline PerLaunch<std::optional<Policy::ShareCards::Moment>> Next_Moment;
  static inline PerLaunch<std::optional<std::string>> Next_Opener;
};

}  // namespace QV
