#pragma once

namespace QV::Policy {

// At a cold launch the launch picture's logo condenses into the menu's.
struct LaunchLogo {
  enum class Art { Phone = 0, Tablet = 1, Android = 2 };

  struct Box {  // parts of the picture, from its left and from its top
    float x0 = 0, top = 0, x1 = 0, bottom = 0;

    float Width() const { return x1 - x0; }
    float Height() const { return bottom - top; }
  };
  struct Pose {
    float word = 1, mark = 1;  // opacities
    float condense = 0;        // the mark on its way to the menu's logo
    float cover = 1, hero = 0;
    float heroScale = 1.08f;
  };
  struct Area {  // x and y: the lower left corner
    float x = 0, y = 0, w = 0, h = 0;
  };
  struct Placement {
    float cx = 0, cy = 0, w = 0, h = 0;
  };

  static Art For(bool android, float screen_w, float screen_h);
  static int ImageWidth(Art art);
  static int ImageHeight(Art art);
  static Box Mark(Art art);
  static Box Wordmark(Art art);
  static Area Frame(Art art, float screen_w, float screen_h);  // the picture on the screen
  static Placement Place(const Box& box, const Area& frame, float tex_w, float tex_h);
  static Pose At(float u);  // u: 0 at the launch, 1 at the end
  static float MarkEndScale(float mark_w, float hero_rect_w);
  static float Step(float unscaled_delta_time);

  static float Clamp01(float v);
  static float Span(float u, float a, float b);
  static float EaseInQuad(float t);
  static float EaseOutCubic(float t);
  static float EaseOutQuint(float t);
  static float EaseInOutCubic(float t);
  static float EaseInOutSine(float t);
};

}  // namespace QV::Policy
