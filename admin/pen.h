#pragma once
#include <functional>
#include <string_view>

#include "admin/page.h"
#include "admin/palette.h"
#include "engine/interface.h"

namespace QV {

// Draws the panel. Places are in points, from the upper left corner of what is drawn on.
class PanelPen {
 public:
  static constexpr float kCorner = 9, kPillCorner = 12;

  PanelPen(engine::Object& on, const PanelPalette& colours, float unit) : on_(&on), colours_(&colours), unit_(unit) {}
  PanelPen On(engine::Object& object) const { return {object, *colours_, unit_}; }
  const PanelPalette& colours() const { return *colours_; }
  float Points(float canvas_units) const { return canvas_units / unit_; }
  float Units(float points) const { return points * unit_; }

  engine::Object& Box(std::string_view name, engine::Box2 at) const;
  void Place(engine::Object& box, engine::Box2 at) const;
  engine::Image& Plate(std::string_view name, engine::Box2 at, engine::Colour colour, float corner = kCorner) const;
  engine::ScrollView& Window(std::string_view name, engine::Box2 at, float content_height) const;
  // Without a height they take what they need, from their upper edge on.
  engine::Text& Words(std::string_view text, engine::Box2 at, const PanelStyle& style) const;
  float Height(const engine::Text& words) const;
  // A plate that answers a finger with another colour.
  engine::Image& Press(std::string_view name, engine::Box2 at, engine::Colour resting, engine::Colour pressed,
                       std::function<void()> act, float corner = kCorner) const;
  // With its label, in its style's colours, or greyed or lit.
  engine::Image& Button(const PanelButton& button, engine::Box2 at, const PanelStyle& style,
                        std::function<void()> act) const;

  // Answers how high the page is. A press names the part and its button.
  using Pressed = std::function<void(std::size_t part, std::size_t button)>;
  float Page(const PanelPage& page, float width, const Pressed& pressed) const;

 private:
  float Part(const PanelPage::Part& part, engine::Box2 at, const std::function<void(std::size_t)>& pressed) const;
  float Reading(const PanelPage::Part& part, engine::Box2 at) const;
  float Buttons(const PanelPage::Part& part, engine::Box2 at, const std::function<void(std::size_t)>& pressed) const;

  engine::Object* on_;
  const PanelPalette* colours_;
  float unit_;  // canvas units in a point
};

}  // namespace QV
