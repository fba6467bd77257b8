#include "tests/engine/playing.h"

namespace engine {
namespace {

struct Words : Playing {
  Text& Make(std::string_view words, Vec2 box = {}) {
    Text& text = Object::Make("Words").add<Text>();
    text.style.size = 100;
    text.box = box;
    text.set_text(words);
    return text;
  }
  static float Left(const Glyph& g) { return g.bottom_left.x; }
};

TEST_F(Words, WrapsAtSpacesAndOnlyThenInsideWords) {
  const struct {
    const char* words;
    float width;
    int lines;
  } kCases[] = {{"one two three", 0, 1},      {"one two three", 450, 2}, {"one\ntwo", 0, 2}, {"", 300, 1},
                {"incomprehensible", 300, 3}, {"one ", 190, 1}};
  for (const auto& c : kCases)
    EXPECT_EQ(Make(c.words, {c.width, 0}).line_count(), c.lines) << c.words << ' ' << c.width;
  Text& open = Make("one two three", {300, 0});
  open.style.wraps = false;
  EXPECT_EQ(open.line_count(), 1);
}

TEST_F(Words, FindsTheLargestSizeThatFits) {
  Text& text = Make("A longer line of words", {600, 150});
  text.style.auto_size = true;
  text.style.min_size = 10;
  text.style.max_size = 200;
  const float size = text.used_size();
  EXPECT_NEAR(text.PreferredHeight("x", 0) / text.style.max_size, text.style.line_height, 0.001f);
  EXPECT_LE(text.line_count() * size * text.style.line_height, 150.5f);
  EXPECT_LE(text.ink().width, 600);
  text.box = {1200, 300};
  EXPECT_NEAR(text.used_size(), 2 * size, 0.2f);
}

TEST_F(Words, TagsReachAcrossLinesUntilTheyAreClosed) {
  Text& text = Make("a<color=#FF0000><size=50%>b\nc</size>d</color>e<alpha=#80>f");
  const auto& glyphs = text.glyphs();
  ASSERT_EQ(glyphs.size(), 6u);
  const Colour red{1, 0, 0};
  const Colour colours[] = {{}, red, red, red, {}, Colour{}.WithAlpha(128 / 255.0f)};
  for (int i = 0; i < 6; ++i) EXPECT_EQ(glyphs[static_cast<std::size_t>(i)].colour, colours[i]) << i;
  const auto height = [&](std::size_t i) { return glyphs[i].top_right.y - glyphs[i].bottom_left.y; };
  EXPECT_LT(height(1), height(3));
  EXPECT_EQ(Make("1 < 2 <i>").glyphs().size(), 6u) << "what is no tag is text";
}

TEST_F(Words, TabsSpacingAndEvenDigitsPlaceThePen) {
  Text& tabs = Make("<align=left>a<pos=50%>b", {1000, 0});
  EXPECT_NEAR(Left(tabs.glyphs()[1]) - Left(tabs.glyphs()[0]), 500, 15);
  Text& plain = Make("oo");
  const float gap = Left(plain.glyphs()[1]) - Left(plain.glyphs()[0]);
  plain.style.spacing = 10;
  EXPECT_NEAR(Left(plain.glyphs()[1]) - Left(plain.glyphs()[0]), gap + 10, 0.01f);
  Text& digits = Make("");
  digits.style.same_width_digits = true;
  EXPECT_EQ(digits.PreferredWidth("11:11"), digits.PreferredWidth("88:88"));
  EXPECT_LT(Make("AV").PreferredWidth("AV"), Make("A").PreferredWidth("A") + Make("V").PreferredWidth("V"))
      << "kerning";
}

TEST_F(Words, CapitalsStandInTheMiddleAndInkIsWhatIsSeen) {
  const Box2 ink = Make("H", {400, 400}).ink();
  EXPECT_NEAR(ink.centre().y, 0, 1);
  EXPECT_NEAR(ink.centre().x, 0, 2);
  EXPECT_NEAR(ink.height, 72, 2);
  EXPECT_EQ(Make("⚠").glyphs().size(), 1u) << "from the fallback font";
}

TEST_F(Words, ChangesAreToldOnceEach) {
  int told = 0;
  const int id = Text::OnChanged([&](Text& text) { told += text.text() == "new"; });
  Text& text = Make("old");
  text.set_text("new");
  text.set_text("new");
  Text::StopOnChanged(id);
  text.set_text("newer");
  EXPECT_EQ(told, 1);
}

}  // namespace
}  // namespace engine
