#pragma once
#include <optional>
#include <string>

#include "core/card_view.h"
#include "core/launch.h"
#include "engine/interface.h"
#include "engine/text.h"
#include "progress/rules/share_cards.h"

namespace QV {

class Card;
class Confetti;

// Asks for a share and shows the words that will be sent.
class QVShareView final : public CardView {
 public:
  static Ref<engine::Object> Make();

  // What the next view takes over; whoever sets them puts them back afterwards.
  static inline PerLaunch<int> Next_Surface = 4;
  static inline PerLaunch<std::optional<Policy::ShareCards::Moment>> Next_Moment;
  static inline PerLaunch<std::optional<std::string>> Next_Opener;

  SceneRef<Card> card{this, "card"};
  SceneRef<Confetti> particles{this, "particles"};
  SceneRef<engine::Image> hero_image{this, "hero_image"}, bubble{this, "bubble"};
  SceneRef<engine::Text> title{this, "title"};

  void Share_Pressed();
  void Chip_Pressed(std::string_view chip);
  void Close_View() override;  // not now

 private:
  std::string Composed_Text();
  void Open(Card& panel);
  bool Take_Tap();  // of a way to share; the first one counts for the place that asked
  void Log_Path(std::string_view path);
  void Leave();
  void Log_Card(std::string_view stage, const std::string& detail = "");

  int surface = 4;
  std::optional<Policy::ShareCards::Moment> moment;
  std::optional<std::string> opener;
  bool tap_counted = false;
  double card_opened_at = 0;
};

}  // namespace QV
