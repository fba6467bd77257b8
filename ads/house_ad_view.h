#pragma once
#include <functional>
#include <string>
#include <string_view>

#include "core/component.h"
#include "engine/interface.h"

namespace QV {

class Widgets;

// One of our own ads: over the whole screen, or a strip at its lower edge. Without a picture to show it is a blank card
// for testers.
class QVHouseAdView final : public QVComponent {
 public:
  static Ref<QVHouseAdView> Make(std::string_view format);

  std::string format;
  std::string creative;             // "campaign", or "" for the blank card
  std::function<void()> on_closed;  // runs once, also when the scene ends under it

  void Close_Pressed();
  void Click_Pressed();

 protected:
  void OnEnable() override;
  void OnFrame() override;
  void OnQuit() override { on_closed = {}; }
  void OnDestroy() override;

 private:
  bool Is_Strip() const { return format == "banner"; }
  void Add_Corner(const Widgets& all);
  void Apply_Safe_Area();
  void Apply_Artwork();
  void Start_Countdown();
  void Show_Countdown();
  void Close();

  Ref<engine::Image> background, artwork;
  Ref<engine::Object> page, card;  // above the phone's own edge; in place of a picture
  Ref<engine::Object> corner, close_x;
  Ref<engine::Text> countdown_label;
  float close_left = 0;  // seconds until it can be closed
};

}  // namespace QV
