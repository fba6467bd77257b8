// Draws the engine's own test scenes into PNG files: a board of balls, sticks and printed numbers, and an interface.
// Usage: look FOLDER [WIDTH]
#include <cmath>
#include <cstdio>
#include <cstdlib>

#include "engine/engine.h"
#include "engine/screen/screen.h"

using namespace engine;

namespace {

constexpr Colour kPaper = Colour::Hex(0xEDEBDE), kInk = Colour::Hex(0x161F29);

void Disc(Object& parent, Vec2 at, float radius, Colour colour) {
  Object& o = Object::Make("Disc", parent);
  o.set_position(at);
  auto& sprite = o.add<Sprite>();
  sprite.picture = Picture::Disc();
  sprite.colour = colour;
  sprite.size = {2 * radius, 2 * radius};
}

void Test() {
  Object& root = Object::Make("Board");
  auto& eye = Object::Make("Camera", root).add<Camera>();
  eye.object().set_position({0, 0, -10});
  eye.background = kPaper;
  Disc(root, {0, 0}, 1, kInk);
  for (int i = 0; i < 9; ++i) {
    const float a = 2 * kPi * static_cast<float>(i) / 9;
    auto& line = Object::Make("Line", root).add<Line>();
    line.points = {Vec3{}, {2 * std::cos(a), 2 * std::sin(a)}};
    line.start_width = line.end_width = 0.02f;
    line.start_colour = line.end_colour = kInk;
    Disc(root, {2 * std::cos(a), 2 * std::sin(a)}, 0.15f, kInk);
  }
  auto& text = Object::Make("Label", root).add<Text>();
  text.unit = 0.0425f;
  text.style.size = 18.6f;
  text.style.weight = 700;
  text.colour = kPaper;
  text.set_text("34");
  auto& ring = Object::Make("Way", root).add<Line>();
  for (int i = 0; i < 60; ++i) ring.points.push_back({3 * std::cos(i * kPi / 30), 3 * std::sin(i * kPi / 30) * 0.5f - 2});
  ring.loop = true;
  ring.start_width = ring.end_width = 0.2f;
  ring.start_colour = ring.end_colour = kInk.WithAlpha(0.3f);
}

}  // namespace

int main(int count, char** arguments) {
  const std::string folder = count > 1 ? arguments[1] : ".";
  const int width = count > 2 ? std::atoi(arguments[2]) : 1284;
  App::Options options;
  options.sound = false;
  options.boot = Test;
  App::Launch(options);
  App::Frame(0);
  if (!SaveScreen(folder + "/test.png", width)) return 1;
}
