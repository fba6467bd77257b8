/*
 * Turns short stroke descriptions into pictures and keeps them, so that a repeated request gets
 * the same one. Icon() looks its strokes up in a table by name, Streak_Badge_Dots() writes them
 * for a number of days, and both remember results in a map of their own. The launch pictures are
 * loaded by path instead.
 */
#include "core/icons.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <map>

#include "core/reliability.h"

namespace QV {
namespace {

constexpr float kBox = 96, kStroke = 7;

constexpr struct {
  std::string_view name;
  // Coordinates count within the box of 96, with y growing downwards. An O takes the middle and
  // the radius of a circle, as Streak_Badge_Dots() writes it too.
  const char* strokes;
} kIcons[] = {
    {"play", "M32 22L74 48L32 74Z •45,48"},
    {"replay", "M70 30A28 28 0 1 0 76 50M72 14V31H55 •48,48"},
    {"share", "M61 28L26 48L61 68 O68,24,8 O68,72,8 •26,48"},
    {"scores", "M24 76V60M48 76V42M72 76V52 •48,22"},
    {"star", "M48 16L58 37L81 40L64 56L68 79L48 68L28 79L32 56L15 40L38 37Z •48,50"},
    {"settings", "M18 32H48M70 32H78M18 64H26M50 64H78 O59,32,9 •38,64"},
    {"sound", "M44 32A22 22 0 0 1 44 64M58 20A38 38 0 0 1 58 76 •26,48"},
    {"vibrate", "M16 38V58M80 38V58 R32,18,32,60,8 •48,62"},
    {"streak",
     "M50 14C52 32 72 38 72 58A24 24 0 0 1 24 58C24 48 30 42 33 34C36 40 39 42 42 42C48 34 46 24 50 14Z •48,60"},
    {"calendar", "M22 42H74M36 16V28M60 16V28 R22,24,52,52,10 •60,60"},
    {"close", "M28 28L68 68M68 28L28 68"},
    {"back", "M58 24L34 48L58 72"},
    {"hand", "R28,14,44,68,10 •43,66"},
    {"3d", "M48 14L78 31V65L48 82L18 65V31ZM18 31L48 48L78 31M48 48V82 •48,48"},
    {"bell", "M24 68H72C64 60 68 46 64 36A17 17 0 0 0 32 36C28 46 32 60 24 68Z •48,81"},
    {"moon", "M76 56A30 30 0 1 1 42 20A24 24 0 0 0 76 56Z •68,28"},
    {"zoom", "M60 60L78 78 O42,42,24 •42,42"},
    {"colours", "M48 16A32 32 0 1 0 48 80C58 80 54 70 60 64C66 58 80 62 80 48A32 32 0 0 0 48 16Z •38,40"},
    {"stats", "M18 70L38 48L54 60L72 36 •76,26"},
    {"lock", "M34 42V32A14 14 0 0 1 62 32V42 R24,42,48,36,6 •48,60"},
    {"rounds", "M48 79L22 53A18.5 18.5 0 1 1 48 27A18.5 18.5 0 1 1 74 53Z •48,50"},
    {"chat",
     "M30 20H66A14 14 0 0 1 80 34V52A14 14 0 0 1 66 66H46L30 80V66A14 14 0 0 1 16 52V34A14 14 0 0 1 30 20Z •48,43"},
    {"face", "M62 38V42M34 58A17 17 0 0 0 62 58 O48,48,34 •35,40"},
    {"tick", "M24 50L41 67L73 31"},
    {"next", "M38 24L62 48L38 72"},
};

}  // namespace

// An empty name gives null and is not reported. An unknown one is reported and gets a shared
// picture without strokes, so the caller still has something to show.
engine::PicturePtr Icon(std::string_view name) {
  static std::map<std::string_view, engine::PicturePtr> drawn;
  if (name.empty()) return nullptr;
  if (const auto known = drawn.find(name); known != drawn.end()) return known->second;
  const auto found = std::find_if(std::begin(kIcons), std::end(kIcons), [&](const auto& i) { return i.name == name; });
  if (found == std::end(kIcons)) {
    QVReliability::ReportOncePerLaunch("icon " + std::string(name), "Icon",
                                       "nothing is drawn for " + std::string(name));
    static const auto nothing = engine::Picture::Drawing("", kBox, kStroke);
    return nothing;
  }
  // The key is the table's own text, which lives as long as the program. The map holds only a
  // view, and the caller's `name` may be gone by the next call.
  return drawn[found->name] = engine::Picture::Drawing(found->strokes, kBox, kStroke);
}

engine::PicturePtr Heart(bool full) {
  static const char kShape[] = "M48 79L22 53A18.5 18.5 0 1 1 48 27A18.5 18.5 0 1 1 74 53Z";
  static const engine::PicturePtr hearts[] = {engine::Picture::Drawing(kShape, kBox, kStroke),
                                              engine::Picture::Drawing(kShape, kBox, kStroke, true)};
  // The flag is the index: false takes the first picture, true the second, so their order matters.
  return hearts[full];
}

engine::PicturePtr Launch_Mark() { return engine::Picture::Load("Launch/qv_mark"); }
engine::PicturePtr Wordmark() { return engine::Picture::Load("Launch/qv_wordmark"); }

engine::PicturePtr Corner_Logo() {
  static const auto logo =
      engine::Picture::Drawing({{"M27 51L66 17", 3, {1, 1, 1}, {}}, {"O27,51,24 O66,17,10", 0, {1, 1, 1}, {}}}, 79, 79);
  return logo;
}

engine::PicturePtr Streak_Badge_Dots(int days) {
  static std::map<int, engine::PicturePtr> drawn;
  // A reference into the map, so the assignment at the end fills this entry. For less than one day
  // it stays null, which also keeps the divisions below from meeting a zero.
  auto& picture = drawn[days];
  if (picture || days < 1) return picture;
  std::string dots;
  // Up to 21 days the dots keep the radius 9; 30 days get about 6.3. On the ring of 84 they then
  // stand some 17.6 apart and are 12.7 across, so they do not touch.
  const float radius = std::min(9.0f, 190 / static_cast<float>(days));
  for (int i = 0; i < days; ++i) {
    // Starts at the top and runs clockwise: of 4 dots the first is at 100,16 and the second at
    // 184,100.
    const float angle = 2 * engine::kPi * static_cast<float>(i) / static_cast<float>(days);
    char dot[48];
    std::snprintf(dot, sizeof dot, "O%.2f,%.2f,%.2f ", 100 + 84 * std::sin(angle), 100 - 84 * std::cos(angle), radius);
    dots += dot;
  }
  return picture = engine::Picture::Drawing(dots, 200, 0, true);
}

}  // namespace QV
