#pragma once
#include <functional>
#include <string_view>

#include "core/theming.h"
#include "engine/interface.h"

namespace QV {

// Builds the parts of one screen. What it makes is listed with the screen's light and dark controller, so that a change
// of mode repaints it; everything that can be pressed answers like every other button.
class Widgets {
 public:
  enum class Ink { Ink, Ground, Scrim, White, Blue, Red, Green };  // of a plate or of words
  static constexpr float kCaptionHigh = 76;                        // right under a disc, and pressed like it

  Widgets(engine::Object& parent, QVLightDarkModeController& look) : parent_(&parent), look_(&look) {}
  Widgets Under(engine::Object& parent) const { return {parent, *look_}; }
  Widgets Below(engine::Object& parent) const;  // places count from the middle of its upper edge

  engine::Object& Box(std::string_view name, engine::Vec2 at, engine::Vec2 size) const;
  // Hangs from the parent's upper edge: what a scroll view there moves.
  engine::Object& Hanging(std::string_view name, engine::Vec2 size) const;
  engine::Image& Plate(std::string_view name, engine::Vec2 at, engine::Vec2 size, Ink ink, float alpha = 1,
                       float corner = Theme::kRound) const;
  engine::Image& Outline(std::string_view name, engine::Vec2 at, engine::Vec2 size, Ink ink, float alpha = 1) const;
  engine::Image& Picture(std::string_view name, const engine::PicturePtr& picture, engine::Vec2 at, engine::Vec2 size,
                         Ink ink) const;
  engine::Text& Words(std::string_view name, std::string_view text, engine::Vec2 at, Theme::Type type,
                      Ink ink = Ink::Ink, float alpha = 1, float width = 0) const;

  // --- what can be pressed; `name` is the object's, by which tests find it
  engine::Button& Press(engine::Object& object, std::function<void()> act) const;
  engine::Button& Blue(std::string_view name, std::string_view text, engine::Vec2 at, engine::Vec2 size,
                       std::function<void()> act) const;
  engine::Button& Pill(std::string_view name, std::string_view text, engine::Vec2 at, engine::Vec2 size,
                       std::function<void()> act) const;  // an outline
  engine::Button& Disc(std::string_view name, std::string_view icon, engine::Vec2 at, float size,
                       std::function<void()> act, std::string_view caption = "") const;
  engine::Button& Plain(std::string_view name, std::string_view text, engine::Vec2 at, std::function<void()> act) const;

 private:
  engine::Colour ColourOf(Ink ink, float alpha) const;
  void List(engine::Image& image, Ink ink) const;
  engine::Object* parent_;
  QVLightDarkModeController* look_;
  float anchor_ = 0.5f;  // of heights
};

// On a screen that is less high than usual, distances and the ball shrink by this; discs and words keep their size.
float Squeeze();

// Capitals stand further apart than other words, in titles and on buttons.
void Write(engine::Text& words, Theme::Type type, std::string_view text);
// Narrows words in the middle as far as they need no further line, so that none ends with a single word. Answers how
// high they are.
float Balance(engine::Text& words);

}  // namespace QV
