#include <functional>
#include <string>
#include <string_view>

#include "engine/field.h"
#include "engine/font.h"

namespace engine {
namespace {

constexpr int kEms[] = {64, 160, 400};  // pixels of an em, by level
constexpr int kMargin = Atlas::kReach + 1;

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
  if (pen_ + width > kWidth) shelf_ += shelf_height_, shelf_height_ = pen_ = 0;
  const Place place{pen_, shelf_, width, height};
  pen_ += width;
  shelf_height_ = std::max(shelf_height_, height);
  while (shelf_ + shelf_height_ > height_) height_ *= 2;
  return place;
}

const Atlas::Cell& Atlas::Character(int weight, std::uint32_t character, int level) {
  const std::uint64_t key =
      static_cast<std::uint64_t>(weight) << 40 | static_cast<std::uint64_t>(level) << 32 | character;
  const auto [at, fresh] = cells_.try_emplace(key);
  Cell& cell = at->second;
  if (!fresh) return cell;
  const Box2 ink = Font::Of(weight).Get(character).ink;
  if (ink.width <= 0) return cell;
  const float em = static_cast<float>(kEms[level]);
  const int left = static_cast<int>(std::floor(ink.x * em)) - kMargin,
            low = static_cast<int>(std::floor(ink.y * em)) - kMargin;
  const int width = static_cast<int>(std::ceil((ink.x + ink.width) * em)) + kMargin - left;
  const int height = static_cast<int>(std::ceil((ink.y + ink.height) * em)) + kMargin - low;
  cell.place = Take(width, height);
  cell.quad = {static_cast<float>(left) / em, static_cast<float>(low) / em, static_cast<float>(width) / em,
               static_cast<float>(height) / em};
  due_.push_back(
      {cell.place, [=](Field& field) {
         Contours outline;
         Font::Of(weight).Outline(character, {static_cast<float>(-left), static_cast<float>(-low)}, em, outline);
         field.Fill(outline);
       }});
  return cell;
}

const Atlas::Place& Atlas::Drawing(std::uint64_t picture, std::string_view strokes, float stroke, int box,
                                   float scale) {
  const auto [at, fresh] = drawings_.try_emplace(picture);
  if (!fresh) return at->second;
  const int size = static_cast<int>(std::ceil(static_cast<float>(box) * scale));
  at->second = Take(size, size);
  due_.push_back({at->second, [=, text = std::string(strokes)](Field& field) {
                    Draw(field, text, stroke, {scale, scale});
                  }});
  return at->second;
}

std::pair<int, int> Atlas::Update() {
  pixels_.resize(static_cast<std::size_t>(kWidth) * static_cast<std::size_t>(height_));
  int first = height_, end = 0;
  for (const Due& due : due_) {
    Field field(due.place.width, due.place.height, kReach);
    due.draw(field);
    for (int y = 0; y < due.place.height; ++y) {
      std::uint8_t* row = pixels_.data() + static_cast<std::size_t>(due.place.y + y) * kWidth + due.place.x;
      for (int x = 0; x < due.place.width; ++x)
        row[x] =
            static_cast<std::uint8_t>(std::lround(127.5f * (1 - std::clamp(field.at(x, y) / kReach, -1.0f, 1.0f))));
    }
    first = std::min(first, due.place.y);
    end = std::max(end, due.place.y + due.place.height);
  }
  due_.clear();
  return {first, end};
}

}  // namespace engine
