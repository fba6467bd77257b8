#include <png.h>

#include <cstring>
#include <sstream>
#include <stdexcept>

#include "engine/draw.h"
#include "engine/field.h"
#include "engine/store.h"

namespace engine {

struct PictureMaker {
  static std::shared_ptr<Picture> Make(Picture::Kind kind, int width, int height) {
    static std::uint64_t last = 0;
    auto picture = std::make_shared<Picture>();
    picture->kind_ = kind;
    picture->width_ = std::max(width, 1);
    picture->height_ = std::max(height, 1);
    picture->id_ = ++last;
    return picture;
  }
  static PicturePtr Pixels(int width, int height, std::vector<std::uint32_t> rgba) {
    auto picture = Make(Picture::Kind::Pixels, width, height);
    rgba.resize(static_cast<std::size_t>(picture->width_) * picture->height_);
    picture->pixels_ = std::move(rgba);
    return picture;
  }
  static PicturePtr Parts(std::vector<Picture::Part> parts, int width, int height) {
    auto picture = Make(Picture::Kind::Drawing, width, height);
    picture->parts_ = std::move(parts);
    return picture;
  }
};

namespace {

constexpr int kDiscSize = 256;

std::uint32_t Bytes(Colour c) {
  const auto byte = [](float v) { return static_cast<std::uint32_t>(std::lround(std::clamp(v, 0.0f, 1.0f) * 255)); };
  return byte(c.r) | byte(c.g) << 8 | byte(c.b) << 16 | byte(c.a) << 24;
}

// What lies over, on what lies under.
Colour Over(Colour top, Colour under) {
  const float a = top.a + under.a * (1 - top.a);
  if (a <= 0) return {0, 0, 0, 0};
  const float k = top.a / a;
  return {Mix(under.r, top.r, k), Mix(under.g, top.g, k), Mix(under.b, top.b, k), a};
}

// Row 0 at the top while drawing; the drawings' y runs down.
std::vector<std::uint32_t> DrawParts(const Picture& picture, int width, int height) {
  std::vector<Colour> canvas(static_cast<std::size_t>(width) * height, Colour{0, 0, 0, 0});
  const Vec2 scale{static_cast<float>(width) / static_cast<float>(picture.width()),
                   static_cast<float>(height) / static_cast<float>(picture.height())};
  for (const Picture::Part& part : picture.parts()) {
    Field field(width, height, 1);
    Draw(field, part.strokes, part.stroke, scale);
    for (int y = 0; y < height; ++y)
      for (int x = 0; x < width; ++x) {
        const float cover = std::clamp(0.5f - field.at(x, y), 0.0f, 1.0f);
        if (cover <= 0) continue;
        const float along = (static_cast<float>(x) + static_cast<float>(y) + 1) / static_cast<float>(width + height);
        Colour colour = part.shade ? Mix(part.colour, *part.shade, along) : part.colour;
        colour.a *= cover;
        Colour& under = canvas[static_cast<std::size_t>(y) * width + x];
        under = Over(colour, under);
      }
  }
  std::vector<std::uint32_t> rgba(canvas.size());
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x)
      rgba[static_cast<std::size_t>(height - 1 - y) * width + x] =
          Bytes(canvas[static_cast<std::size_t>(y) * width + x]);
  return rgba;
}

PicturePtr ReadPng(const std::string& file) {
  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  if (!png_image_begin_read_from_memory(&image, file.data(), file.size())) return nullptr;
  image.format = PNG_FORMAT_RGBA;
  std::vector<std::uint32_t> rgba(static_cast<std::size_t>(image.width) * image.height);
  const int width = static_cast<int>(image.width), height = static_cast<int>(image.height);
  if (!png_image_finish_read(&image, nullptr, rgba.data(), -width * 4, nullptr)) return nullptr;
  return Picture::FromPixels(width, height, std::move(rgba));
}

// Lines of text: the box's width and height, then for each part its stroke, its colour in hex, its strokes.
PicturePtr ReadDrawing(const std::string& file) {
  std::istringstream in(file);
  float width = 0, height = 0, stroke = 0;
  in >> width >> height;
  std::vector<Picture::Part> parts;
  std::uint32_t colour = 0;
  std::string strokes;
  while (in >> stroke >> std::hex >> colour >> std::dec && std::getline(in, strokes))
    parts.push_back({strokes, stroke, Colour::Hex(colour), {}});
  return Picture::Drawing(std::move(parts), width, height);
}

}  // namespace

PicturePtr Picture::Disc() {
  static const PicturePtr disc = PictureMaker::Make(Kind::Disc, kDiscSize, kDiscSize);
  return disc;
}

PicturePtr Picture::Box() {
  static const PicturePtr box = [] {
    const auto made = PictureMaker::Make(Kind::Box, 1, 1);
    made->pixels_ = {0xFFFFFFFF};
    return made;
  }();
  return box;
}

PicturePtr Picture::Load(std::string_view resource) {
  static std::map<std::string, std::weak_ptr<const Picture>, std::less<>> loaded;
  if (const auto known = loaded.find(resource); known != loaded.end())
    if (auto picture = known->second.lock()) return picture;
  PicturePtr picture;
  const std::string path(resource);
  if (const auto drawing = ReadResource(path + ".drawing"))
    picture = ReadDrawing(*drawing);
  else if (const auto png = ReadResource(path + ".png"))
    picture = ReadPng(*png);
  if (picture) loaded[path] = picture;
  return picture;
}

PicturePtr Picture::FromPixels(int width, int height, std::vector<std::uint32_t> rgba) {
  return PictureMaker::Pixels(width, height, std::move(rgba));
}

PicturePtr Picture::Drawing(std::string_view strokes, float box, float stroke, bool fill) {
  return Drawing({{std::string(strokes), fill ? 0 : stroke, Colour{}, {}}}, box, box);
}

PicturePtr Picture::Drawing(std::vector<Part> parts, float width, float height) {
  if (parts.size() > kMostParts) throw std::length_error("drawing: too many parts");
  return PictureMaker::Parts(std::move(parts), static_cast<int>(std::ceil(width)), static_cast<int>(std::ceil(height)));
}

const std::vector<std::uint32_t>& Picture::pixels() const {
  if (pixels_.empty()) pixels_ = Drawn(width_, height_);
  return pixels_;
}

std::vector<std::uint32_t> Picture::Drawn(int width, int height) const {
  if (kind_ != Kind::Disc) return DrawParts(*this, width, height);
  const float half = static_cast<float>(kDiscSize) / 2;
  char disc[48];
  std::snprintf(disc, sizeof disc, "O%g,%g,%g", half, half, half);
  return Drawing(disc, kDiscSize, 0, true)->Drawn(width, height);
}

void Picture::SavePng(const std::string& path) const {
  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  image.width = static_cast<png_uint_32>(width_);
  image.height = static_cast<png_uint_32>(height_);
  image.format = PNG_FORMAT_RGBA;
  image.flags = PNG_IMAGE_FLAG_FAST;  // a screen in a fraction of the time, a little larger
  if (!png_image_write_to_file(&image, path.c_str(), 0, pixels().data(), -width_ * 4, nullptr))
    throw std::runtime_error("cannot write " + path + ": " + image.message);
}

}  // namespace engine
