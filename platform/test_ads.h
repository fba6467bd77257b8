#pragma once
#include <functional>
#include <string>

#include "engine/object.h"

namespace platform {

// Plain, labelled test ads on the game's own screen, for the stand-in of the advertising service.

// A page over everything. It counts down and can then be closed; one that earns something can be left before.
class TestPage {
 public:
  TestPage(const std::string& label, bool earns, double seconds, std::function<void(bool watched)> closed);
  ~TestPage() { engine::Destroy(page_); }

 private:
  engine::Ref<engine::Object> page_;
};

class TestBanner {
 public:
  ~TestBanner() { engine::Destroy(strip_); }
  void Fill(float height, bool collapsible);  // in pixels
  void Show(bool shown);

 private:
  engine::Ref<engine::Object> strip_;
  bool shown_ = true;
};

}  // namespace platform
