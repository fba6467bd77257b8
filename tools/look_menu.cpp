/*
 * Lays out a menu page from plain parts: rounded boxes, words and stroke icons. MakePage sets up
 * the camera and the canvas and hands back a Page, whose helpers all go through Add to hang a part
 * with its own place and size under the root. Menu then fills the page with fixed positions, and
 * takes ink and paper from the caller so that one layout serves both light and dark.
 */
#include "tools/look.h"

using namespace engine;

namespace look {
namespace {

constexpr Colour kBlue = Colour::Hex(0x0A6EFF);

struct Page {
  Ref<Object> root;
  Colour ink, paper;

  Object& Add(Vec2 at, Vec2 size) const {
    Object& o = Object::Make("Part", root);
    o.add<Rect>(at, size);
    return o;
  }
  // The default corner exceeds half the side of the largest box here, 340, and so asks for full
  // rounding: squares become discs, the wide button a pill.
  Image& Box(Vec2 at, Vec2 size, Colour colour, float corner = 1000) const {
    Image& image = Add(at, size).add<Image>();
    image.colour = colour;
    image.corner = corner;
    return image;
  }
  Text& Words(Vec2 at, const std::string& words, float size, int weight, float spacing, Colour colour,
              Align align = Align::Centre) const {
    Text& text = Add(at, {}).add<Text>();
    text.style.size = size;
    text.style.weight = weight;
    text.style.spacing = spacing;
    text.style.align = align;
    text.colour = colour;
    text.set_text(words);
    return text;
  }
  void Icon(Vec2 at, float size, const char* strokes) const {
    Image& image = Add(at, {size, size}).add<Image>();
    // The strokes are written on a square of 96 units, whatever size the icon is shown at; the ink
    // is laid on as the image's colour.
    image.picture = Picture::Drawing(strokes, 96, 7);
    image.colour = ink;
  }
  void Disc(Vec2 at, float size, const char* strokes, const char* words = "") const {
    Box(at, {size, size}, ink.WithAlpha(0.08f));
    // Only a disc of 132 gets the 79 icon; any other size gets 96, so a new size needs its own
    // case here.
    Icon(at, size == 132 ? 79 : 96, strokes);
    Words(at - Vec2{0, 104}, words, 34, 600, 2, ink.WithAlpha(0.6f));
  }
};

Page MakePage(Colour ink, Colour paper) {
  Object& view = Object::Make("Camera");
  view.add<Camera>().background = paper;
  Object& root = Object::Make("Menu");
  root.add<Canvas>();
  return {root, ink, paper};
}

}  // namespace

void Menu(const char* level, Colour ink, Colour paper) {
  const Page page = MakePage(ink, paper);
  page.Box({0, 375}, {680, 680}, ink).ball = true;
  page.Words({8.5f, 419}, level, 380, 700, -4.5f, paper);
  page.Words({0, 213}, "LEVEL", 60, 700, 14, paper);
  // Neither the blue nor the word's default colour depends on ink or paper, so the button is the
  // same in both menus.
  page.Box({110, -700}, {664, 176}, kBlue);
  page.Words({110, -700}, "PLAY", 56, 800, 4, Colour{});
  page.Disc({-342, -700}, 176, "M24 76V60M48 76V42M72 76V52 •48,22");
  page.Disc({-342, -951}, 132, "M61 28L26 48L61 68 O68,24,8 O68,72,8 •26,48", "SHARE");
  page.Disc({0, -951}, 132, "M22 42H74M36 16V28M60 16V28 R22,24,52,52,10 •60,60", "DAILY");
  page.Disc({342, -951}, 132, "M48 16L58 37L81 40L64 56L68 79L48 68L28 79L32 56L15 40L38 37Z •48,50", "RATE");
  page.Disc({484, 1153}, 132, "M18 32H48M70 32H78M18 64H26M50 64H78 O59,32,9 •38,64");
  page.Box({-484, 1153}, {132, 132}, ink.WithAlpha(0.08f));
  page.Words({-484, 1153}, "3", 54, 700, 0, ink);
  for (int i = 0; i < 3; ++i) {
    // Sine for x and cosine for y start at the top and go clockwise. With r = 53.44 the dots sit
    // at about {0, 53.4}, {46.3, -26.7} and {-46.3, -26.7} from the middle, inside the disc's
    // radius of 66.
    const float a = 2 * kPi * static_cast<float>(i) / 3, r = 84 * 0.66f - 2;
    page.Box(Vec2{-484, 1153} + Vec2{std::sin(a), std::cos(a)} * r, {12, 12}, ink);
  }
  // -550 is the left edge of the disc above, -484 - 66, so the caption starts flush with it.
  page.Words({-550, 1041}, "3 day streak", 34, 600, 2, ink.WithAlpha(0.6f), Align::Left);
  page.Box({0, 1153}, {132, 132}, ink.WithAlpha(0.14f)).outline = 6;
  Image& arc = page.Box({0, 1153}, {132, 132}, ink);
  arc.outline = 6;
  arc.fill = Image::Fill::Clockwise;
  // Covers 0.4 of the faint full ring in the same place, 144 degrees.
  arc.amount = 0.4f;
  page.Icon({0, 1153}, 72, "M34 42V32A14 14 0 0 1 62 32V42 R24,42,48,36,6 •48,60");
  page.Words({0, 1041}, "3 TO MEDAL", 34, 600, 2, ink.WithAlpha(0.6f));
}

}  // namespace look
