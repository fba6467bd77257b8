#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "core/card_view.h"
#include "engine/interface.h"
#include "engine/text.h"

namespace QV {

// The colours of dots and background. What is chosen is stored at once.
class QVColorView final : public CardView {
 public:
  static Ref<engine::Object> Make();
  SceneRef<engine::Text> title{this, "title"};
  SceneRef<engine::Text> buttton_title{this, "buttton_title"}, hub_number{this, "hub_number"};
  SceneRef<engine::Image> background_card{this, "background_card"}, dot_color_image{this, "dot_color_image"},
      background_color_image{this, "background_color_image"};
  std::vector<Ref<engine::Image>> ink_parts;      // the preview's balls and sticks
  std::vector<Ref<engine::Object>> choice_rings;  // round the pair that is chosen
  bool offer_light_dark_view = false;

  void Choose_Pair(std::size_t pair);  // 0 light, 1 dark, then the four presets
  void Choose(bool dots, engine::Colour colour);
  void Pick(bool dots);  // opens the palette
  void Reset_Color_Selection();
  void Save_Color_Selection();
  void Set_Color_Selection();

 private:
  void Store(const std::string& dots, const std::string& background);
};

// A palette, the colour held in its middle.
class QVColorPickerView final : public CardView {
 public:
  static Ref<engine::Object> Make();
  SceneRef<engine::Text> title_text{this, "title_text"};
  SceneRef<engine::Image> held{this, "held"};
  Ref<QVColorView> qv_color_view;
  bool dots = false;  // else the background

  void Color_Selected(engine::Colour colour);
  void Random_Color();
  void Close_View() override;
};

}  // namespace QV
