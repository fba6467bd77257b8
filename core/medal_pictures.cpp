#include "core/medal_pictures.h"

#include <cmath>
#include <cstdio>

namespace QV {
namespace {

using engine::Colour, engine::kBlack, engine::kWhite, engine::Mix;
using Parts = std::vector<engine::Picture::Part>;

constexpr float kMedalBox = 200, kCentre = kMedalBox / 2, kDotsAt = 56;
constexpr Colour kPaper = Colour::Hex(0xEDEBDE);
constexpr int kWaves[] = {0, 12, 8, 6, 5, 4};  // along the edge, by group of five medals
constexpr std::uint32_t kMetals[] = {0xB7BCBF, 0xAE7A48, 0x777C80, 0x8FA1B0, 0xC8673B, 0xCDD3D8, 0xB487B5, 0xE6DDC0,
                                     0xE09F8A, 0xE3AE34, 0xC6BFB2, 0xDDE5E8, 0x8C95A4, 0x2E57BC, 0x5D6268, 0x9FC1CF,
                                     0x53759B, 0xCFC8E8, 0x2C3036, 0x46525E, 0x2A2233, 0xC4193C, 0x0C9160, 0x2250D6,
                                     0xC4ECF6, 0x86D6CF, 0x6A8BA1, 0xDB8328, 0x63504A, 0x8878F2, 0x0B0F14};
constexpr int kLast = std::size(kMetals) - 1;

std::string Text(const char* form, float x, float y, float r = 0) {
  char text[48];
  std::snprintf(text, sizeof text, form, x, y, r);
  return text;
}
std::string Circle(float x, float y, float r) { return Text("O%.2f,%.2f,%.2f", x, y, r); }

std::string Edge(float radius, int waves) {
  if (waves == 0) return Circle(kCentre, kCentre, radius);
  constexpr int kPoints = 180;
  const float depth = 0.36f / static_cast<float>(waves);
  std::string path;
  for (int i = 0; i < kPoints; ++i) {
    const float angle = 2 * engine::kPi * static_cast<float>(i) / kPoints;  // from the top
    const float r = radius * (1 - depth + depth * std::cos(static_cast<float>(waves) * angle));
    path += Text(i == 0 ? "M%.2f %.2f" : "L%.2f %.2f", kCentre + r * std::sin(angle), kCentre - r * std::cos(angle));
  }
  return path + "Z";
}

// A board of the game: a hub with its dots on sticks, the first on top.
void Add_Board(Parts& parts, int dots, Colour ink) {
  std::string sticks, balls = Circle(kCentre, kCentre, 27);
  for (int i = 0; i < dots; ++i) {
    const float angle = 2 * engine::kPi * static_cast<float>(i) / static_cast<float>(dots);
    const float x = kCentre + kDotsAt * std::sin(angle), y = kCentre - kDotsAt * std::cos(angle);
    sticks += Text("M100 100L%.2f %.2f", x, y);
    balls += Circle(x, y, 11);
  }
  parts.push_back({sticks, 4, ink, {}});
  parts.push_back({balls, 0, ink, {}});
}

engine::PicturePtr Medal(int index) {
  const Colour metal = Colour::Hex(kMetals[index]);
  if (index == kLast)
    return engine::Picture::Drawing({{Circle(kCentre, kCentre, 96), 0, metal, {}},
                                     {Circle(kCentre, kCentre, kDotsAt), 4, kPaper, {}},
                                     {Circle(kCentre, kCentre - kDotsAt, 11), 0, kPaper, {}}},
                                    kMedalBox, kMedalBox);
  const int waves = kWaves[index / 5];
  const bool dark = 0.2126f * metal.r + 0.7152f * metal.g + 0.0722f * metal.b < 0.35f;
  Parts parts{{Edge(96, waves), 0, Mix(metal, kWhite, 0.45f), Mix(metal, kBlack, 0.34f)},
              {Edge(86, waves), 0, Mix(metal, kBlack, 0.14f), Mix(metal, kWhite, 0.16f)}};
  Add_Board(parts, index % 5 + 1, dark ? Mix(metal, kWhite, 0.7f) : Mix(metal, kBlack, 0.66f));
  return engine::Picture::Drawing(std::move(parts), kMedalBox, kMedalBox);
}

}  // namespace

engine::PicturePtr Draw_Locked_Medal(int index) {
  Parts parts{{Edge(92, index < kLast ? kWaves[index / 5] : 0), 8, kWhite, {}}};
  Add_Board(parts, index < kLast ? index % 5 + 1 : 1, kWhite);
  return engine::Picture::Drawing(std::move(parts), kMedalBox, kMedalBox);
}

engine::PicturePtr Inlay_Medal(const engine::Picture& medal, engine::Colour ball, float rim) {
  Parts parts{{Circle(kCentre, kCentre, kCentre), 0, ball, {}}};
  parts.insert(parts.end(), medal.parts().begin(), medal.parts().end());
  if (rim > 0) parts.push_back({Circle(kCentre, kCentre, kCentre * (1 - rim / 2)), kCentre * rim, ball, {}});
  return engine::Picture::Drawing(std::move(parts), kMedalBox, kMedalBox);
}

std::array<engine::PicturePtr, 31> Draw_Medals() {
  std::array<engine::PicturePtr, 31> medals;
  for (int i = 0; i <= kLast; ++i) medals[i] = Medal(i);
  return medals;
}

}  // namespace QV
