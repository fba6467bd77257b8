#pragma once
#include <string>
#include <vector>

#include "core/component.h"
#include "core/theme.h"
#include "engine/interface.h"

namespace QV {

engine::Colour Parse_Colour(std::string_view six_digits);  // as players' own colours are stored

class QVTheming final : public QVComponent {
 public:
  engine::Colour light_color_1 = Theme::kPaper, light_color_2 = Theme::kNight, dark_color_1 = Theme::kNight,
                 dark_color_2 = Theme::kPaper;
  engine::Colour success_color = Theme::kPassed, fail_color = Theme::kFailed, activated_color = Theme::kActivated;
  static engine::Colour Climb_Color(int mark, bool dark);  // grey for a mark without one

 protected:
  void OnEnable() override;
};

// Knows which parts of one screen wear which colour, and paints them anew when the mode changes. Strengths stay.
class QVLightDarkModeController final : public QVComponent {
 public:
  using Images = std::vector<Ref<engine::Image>>;
  using Texts = std::vector<Ref<engine::Text>>;
  Images layer_1, layer_1_trans, layer_2;  // the ground; the ground, opaque; the ink
  Images scrims;                           // behind cards
  Texts text_1, text_2, text_clock;        // ink; white on light, black on dark; ink
  Texts text_pro_1;                        // ink, on the board
  Texts text_ground;                       // print on balls
  Images exempt_images;                    // what shows a highlight now keeps its colour
  Texts exempt_texts;
  std::vector<Ref<engine::Camera>> cameras;

  void Set_Mode();
  static void Change_Mode(const Ref<QVPreferences>& state, bool dark);  // of the whole game, from now on

 protected:
  void OnEnable() override { Set_Mode(); }
};

// Keeps a plate in line with the text on it.
class TextFitter : public QVComponent {
 public:
  SceneRef<engine::Text> text_label{this, "text_label"};
  SceneRef<engine::Rect> rectT{this, "rectT"};
  virtual void Adjust_Text();

 protected:
  void OnEnable() override;
  void OnDisable() override { engine::Text::StopOnChanged(notice_); }
  virtual engine::Vec2 Fitting(const std::string& text) const = 0;  // the plate's size

 private:
  int notice_ = 0;
  std::string text_ref;  // fitted last
};

// A pill as wide as its label.
class SetPromoWidth final : public TextFitter {
 public:
  float pref_width = 200;  // more than the label's own

 protected:
  engine::Vec2 Fitting(const std::string& text) const override;
};

// A card as high as its text, unseen until it has one.
class SetHUDHeight final : public TextFitter {
 public:
  SceneRef<engine::Group> canvas_group{this, "canvas_group"};
  void Adjust_Text() override;

 protected:
  void OnEnable() override;
  engine::Vec2 Fitting(const std::string& text) const override;
};

// What stands behind a pop-up is black.
class PopBackgroundSet final : public engine::Component {
 protected:
  void OnEnable() override {
    if (const auto image = object().find<engine::Image>()) image->colour = {0, 0, 0};
  }
};

}  // namespace QV
