#pragma once
#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "engine/engine.h"

namespace engine {

using Lines = std::vector<std::string>;

// An empty game, stepped by hand; what happens in it is noted line by line.
class Playing : public testing::Test {
 protected:
  void SetUp() override {
    notes().clear();
    App::Options options;
    options.sound = false;
    options.seed = 7;
    App::Launch(std::move(options));
  }
  void TearDown() override { App::Quit(); }

  static Lines& notes() {
    static Lines lines;
    return lines;
  }
  static Lines TakeNotes() { return std::exchange(notes(), {}); }
  static void Frames(int count, double seconds = 1 / 60.0) {
    while (count-- > 0) App::Frame(seconds);
  }

  // Notes its callbacks, as "name callback".
  struct Noting : Component {
    explicit Noting(std::string name) : name(std::move(name)) {}
    std::string name;
    std::function<void()> on_enable, on_start, on_frame, on_disable, on_contact;
    void Note(const char* what, const std::function<void()>& then = {}) {
      notes().push_back(name + " " + what);
      if (then) then();
    }
    void OnCreate() override { Note("created"); }
    void OnEnable() override { Note("enabled", on_enable); }
    void OnStart() override { Note("started", on_start); }
    void OnFrame() override { Note("frame", on_frame); }
    void OnLateFrame() override { Note("late"); }
    void OnDisable() override { Note("disabled", on_disable); }
    void OnDestroy() override { Note("destroyed"); }
    void OnFocus(bool gained) override { Note(gained ? "focused" : "unfocused"); }
    void OnQuit() override { Note("quit"); }
  };
  struct Quiet : Component {};  // for deferred work
};

}  // namespace engine
