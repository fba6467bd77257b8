/*
 * Packs distance fields of glyphs and drawings into one image of fixed width that grows in height.
 * Character and DrawPart look their cell up by key; when it is new they reserve a place with Take
 * and queue the drawing in due_. The cell is handed out at once, but its pixels come with the next
 * Update, which therefore has to run before anything is painted from them. Nothing here gives a
 * place back, so cells stay where they are.
 */
#include "engine/atlas.h"

#include <functional>

#include "engine/draw.h"
#include "engine/field.h"
#include "engine/font.h"

namespace engine {
namespace {

constexpr int kEms[] = {64, 160, 400};  // pixels of an em, by level
constexpr int kMargin = Atlas::kReach + 1;
constexpr float kSmallest = 144, kLargest = 100'000;  // of a drawing: pixels of its longer side, and in all

}  // namespace

struct Atlas::Due {
  Place place;
  std::function<void(Field&)> draw;
};

Atlas& Atlas::Get() {
  static Atlas atlas;
  return atlas;
}

int Atlas::Level(float pixels) { return pixels <= 72 ? 0 : pixels <= 190 ? 1 : 2; }

// Rows of equal height would waste less; glyphs of one size mostly come together, so simple shelves do.
Atlas::Place Atlas::Take(int width, int height) {
  // When the row is full, the next shelf starts below the tallest piece of this one.
  if (pen_ + width > kWidth) shelf_ += shelf_height_, shelf_height_ = pen_ = 0;
  const Place place{pen_, shelf_, width, height};
  pen_ += width;
  shelf_height_ = std::max(shelf_height_, height);
  while (shelf_ + shelf_height_ > height_) height_ *= 2;
  return place;
}

const Atlas::Cell& Atlas::Character(int weight, std::uint32_t character, int level) {
  // Weight, level and character have bits of their own: the character the lower 32, the level
  // those from 32, the weight those from 40.
  const std::uint64_t key =
      static_cast<std::uint64_t>(weight) << 40 | static_cast<std::uint64_t>(level) << 32 | character;
  const auto [at, fresh] = cells_.try_emplace(key);
  Cell& cell = at->second;
  if (!fresh) return cell;
  const Box2 ink = Font::Of(weight).Get(character).ink;
  // A character without ink, such as a space, keeps an empty cell and takes no room. It is
  // remembered like the others.
  if (ink.width <= 0) return cell;
  const float em = static_cast<float>(kEms[level]);
  // Rounded outwards to whole pixels, with a margin on each side. Ink from 0.05 to 0.55 em at 64
  // pixels runs from 3.2 to 35.2, so it takes 3 to 36: 33 pixels and two margins.
  const int left = static_cast<int>(std::floor(ink.x * em)) - kMargin,
            low = static_cast<int>(std::floor(ink.y * em)) - kMargin;
  const int width = static_cast<int>(std::ceil((ink.x + ink.width) * em)) + kMargin - left;
  const int height = static_cast<int>(std::ceil((ink.y + ink.height) * em)) + kMargin - low;
  cell.place = Take(width, height);
  cell.quad = {static_cast<float>(left) / em, static_cast<float>(low) / em, static_cast<float>(width) / em,
               static_cast<float>(height) / em};
  // Copies all it needs, since it runs in Update, long after these locals are gone.
  due_.push_back(
      {cell.place, [=](Field& field) {
         Contours outline;
         Font::Of(weight).Outline(character, {static_cast<float>(-left), static_cast<float>(-low)}, em, outline);
         field.Fill(outline);
       }});
  return cell;
}

std::span<const Atlas::Cell> Atlas::Drawing(const Picture& drawing) {
  const Vec2 box{static_cast<float>(drawing.width()), static_cast<float>(drawing.height())};
  // The cells are kept on the drawing itself, so the keys are built and looked up just once for
  // each drawing.
  if (drawing.cells_.empty())
    for (const auto& part : drawing.parts()) drawing.cells_.push_back(DrawPart(part.strokes, part.stroke, box));
  return drawing.cells_;
}

Atlas::Cell Atlas::DrawPart(const std::string& strokes, float stroke, Vec2 box) {
  char form[64];
  // Stroke and box belong to the key: the same strokes in another box are another cell.
  std::snprintf(form, sizeof form, "%g %g %g ", stroke, box.x, box.y);
  const auto [at, fresh] = parts_.try_emplace(form + strokes);
  Cell& cell = at->second;
  if (!fresh) return cell;
  // Small drawings are enlarged, large ones held to the pixel limit. A box of 24 by 24 is scaled
  // by 6 to reach 144; one of 400 by 400 by about 0.79, the root of 100000 / 160000.
  const float scale =
      std::min(std::max(kSmallest / std::max(box.x, box.y), 1.0f), std::sqrt(kLargest / (box.x * box.y)));
  const Vec2 size = box * scale;
  cell.place =
      Take(static_cast<int>(std::ceil(size.x)) + 2 * kMargin, static_cast<int>(std::ceil(size.y)) + 2 * kMargin);
  const auto width = static_cast<float>(cell.place.width), height = static_cast<float>(cell.place.height);
  // In shares of the drawing's box, so the margins reach below 0 and above 1.
  cell.quad = {-kMargin / size.x, 1 - (height - kMargin) / size.y, width / size.x, height / size.y};
  due_.push_back({cell.place, [=](Field& field) { Draw(field, strokes, stroke, {scale, scale}, {kMargin, kMargin}); }});
  return cell;
}

std::pair<int, int> Atlas::Update() {
  // The width is fixed, so growing only appends rows and pixels drawn earlier keep their place.
  pixels_.resize(static_cast<std::size_t>(kWidth) * static_cast<std::size_t>(height_));
  int first = height_, end = 0;
  for (const Due& due : due_) {
    drawn += static_cast<std::size_t>(due.place.width) * static_cast<std::size_t>(due.place.height);
    Field field(due.place.width, due.place.height, kReach);
    due.draw(field);
    for (int y = 0; y < due.place.height; ++y) {
      std::uint8_t* row = pixels_.data() + static_cast<std::size_t>(due.place.y + y) * kWidth + due.place.x;
      // Distance becomes a byte: 0 gives 128, -kReach or less 255, kReach or more 0.
      for (int x = 0; x < due.place.width; ++x)
        row[x] = static_cast<std::uint8_t>(127.5f * (1 - std::clamp(field.at(x, y) / kReach, -1.0f, 1.0f)) + 0.5f);
    }
    first = std::min(first, due.place.y);
    end = std::max(end, due.place.y + due.place.height);
  }
  due_.clear();
  // The range of rows that changed, the end excluded. With nothing due it is {height_, 0}, so
  // first lies past the end.
  return {first, end};
}

}  // namespace engine
