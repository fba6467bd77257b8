#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/draw.h"

namespace engine {

enum class Align { Left, Centre, Right };
enum class VerticalAlign { Top, Middle, Bottom };

struct TextStyle {
  int weight = 600;        // of the house's font: 500, 600, 700, 800
  float size = 44;         // of a line, in the units below
  bool auto_size = false;  // the largest size between the two that fits the box
  float min_size = 10, max_size = 100;
  float spacing = 0;         // between letters, in hundredths of the size
  float line_height = 1.4f;  // in sizes; capitals stand in the middle of their line
  Align align = Align::Centre;
  VerticalAlign vertical = VerticalAlign::Middle;
  bool wraps = true;
  bool same_width_digits = false;
  bool operator==(const TextStyle&) const = default;
};

struct Glyph {  // one drawn character
  std::uint32_t character = 0;
  Vec2 bottom_left, top_right;  // local
  Vec2 uv_bottom_left, uv_top_right;
  Colour colour;
  int page = 0;  // of the glyph atlas
};

// Words on the board or on the interface. Tags inside the text: <size=60>, <size=80%>, <color=#RRGGBB>, <alpha=#AA>,
// <align=left>, <cspace=5> (hundredths of the size), <pos=58%>, <b>; each closed by </tag> or the end.
class Text final : public Renderer {
 public:
  Text() : Renderer(Kind::Text) {}
  const std::string& text() const { return text_; }
  void set_text(std::string_view text);  // tells the app-wide notice when it changes
  TextStyle style;
  Colour colour;
  Vec2 box{0, 0};  // to wrap and align in; 0 is open on that side. On the interface the Rect's size holds.
  float unit = 1;  // object units for a size of 1: 1 on the interface, 0.0425 on the board
  bool catches_touches = false;

  float PreferredWidth(std::string_view text) const;  // of one line of any text in this style
  float PreferredHeight(std::string_view text, float width) const;
  float used_size() const;  // after auto size
  int line_count() const;
  Box2 ink() const;                          // what is really covered, local
  const std::vector<Glyph>& glyphs() const;  // the layout as drawn
  MaterialPtr glyph_material() const;        // for meshes that carry these glyphs elsewhere: uv0.xy, colours

  // One app-wide notice that some text has changed; may come during layout. Answers an id to stop with.
  static int OnChanged(std::function<void(Text&)> notice);
  static void StopOnChanged(int id);

 private:
  void Layout() const;  // unless nothing has changed
  void LayAnew() const;
  Box2 Area() const;  // to align in, local; an open side has no length
  std::string text_;
  struct Laid {
    std::string text;
    TextStyle style;
    Colour colour;
    Box2 area;
    float unit = 0, used_size = 0;
    int level = -1;  // of the glyphs' fineness
    int lines = 0;
    std::vector<Glyph> glyphs;
    Box2 ink;
  };
  mutable Laid laid_;
  mutable Ref<class Rect> rect_;
  mutable std::size_t components_ = 0;  // when the rect was looked for
};

}  // namespace engine
