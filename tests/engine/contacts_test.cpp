#include "tests/engine/playing.h"

namespace engine {
namespace {

struct Feeling : Component {
  std::function<void(const Ref<Object>&)> then;
  void OnContact(const Ref<Object>& other) override {
    told.push_back(object().name() + "-" + other->name());
    if (const auto now = std::exchange(then, {})) now(other);
  }
  static inline Lines told;
};

class Contacts : public Playing {
 protected:
  void TearDown() override {
    Feeling::told.clear();
    Playing::TearDown();
  }
  static Object& Dot(const char* name, float x, float y = 0) {
    Object& dot = Object::Make(name);
    dot.set_position({x, y});
    dot.add<CircleCollider>();
    dot.add<Feeling>().set_enabled(false);  // told all the same
    return dot;
  }
  static Lines Step() {
    App::Frame(0.0167);
    return std::exchange(Feeling::told, {});
  }
};

TEST_F(Contacts, OnlyBeginningsAreToldToBothSides) {
  Object &a = Dot("A", 5), &b = Dot("B", 0);
  Dot("Far", 0, 3);
  EXPECT_EQ(Step(), Lines{});
  a.set_x(0.9f);
  EXPECT_EQ(Step(), (Lines{"A-B", "B-A"}));
  a.set_name("Renamed");
  EXPECT_EQ(Step(), Lines{});
  a.set_x(5), Step(), a.set_x(0.9f);
  EXPECT_EQ(Step(), (Lines{"Renamed-B", "B-Renamed"}));
  auto& collider = *b.find<CircleCollider>();
  collider.set_enabled(false);
  EXPECT_EQ(collider.bounds(), Box2{});
  collider.set_enabled(true);  // between two steps: begins again
  EXPECT_EQ(Step().size(), 2u);
  a.set_active(false);
  a.set_active(true);
  collider.trigger = true;
  EXPECT_EQ(Step(), Lines{});
}

TEST_F(Contacts, HandlersMayChangeEverything) {
  Object& shot = Dot("Shot", 0);
  Object &left = Dot("Left", -0.5f), &right = Dot("Right", 0.5f), &last = Dot("Last", 0, 0.5f);
  const Ref<Object> gone = right;
  shot.find<Feeling>()->then = [&](const Ref<Object>&) {
    CancelAll();
    left.set_name("Hit");
    if (gone) gone->Destroy();
    last.find<CircleCollider>()->set_enabled(false);
    shot.set_x(50);
  };
  EXPECT_EQ(Step(), (Lines{"Shot-Left", "Hit-Shot"}));
  EXPECT_EQ(Step(), Lines{});
}

TEST_F(Contacts, CirclesGrowWithTheirScaleAndBoxesTurn) {
  Object& dot = Dot("Dot", 0);
  Object& tip = Object::Make("Tip");
  tip.set_position({1.5f, 0});
  tip.add<BoxCollider>().size = {0.7f, 3.1f};
  EXPECT_EQ(Step(), Lines{});
  dot.set_scale({2.4f, 1, 1});
  EXPECT_EQ(Step(), Lines{"Dot-Tip"});
  dot.set_scale(1);
  EXPECT_EQ(Step(), Lines{});
  tip.set_angle(90);
  EXPECT_EQ(Step(), Lines{"Dot-Tip"});
  EXPECT_NEAR(tip.find<BoxCollider>()->bounds().width, 3.1, 1e-5);
}

// The sweep against all pairs, with dots that wander across one another.
TEST_F(Contacts, TheSweepMissesNoPair) {
  std::vector<Object*> dots;
  for (int i = 0; i < 60; ++i) dots.push_back(&Dot(std::to_string(i).c_str(), 0, 0));
  std::vector<bool> touched(60 * 60);
  for (int step = 0; step < 50; ++step) {
    for (Object* dot : dots) dot->set_position({Random::Range(-6.0f, 6.0f), Random::Range(-6.0f, 6.0f)});
    std::size_t begun = 0;
    for (std::size_t i = 0; i < 60; ++i)
      for (std::size_t j = i + 1; j < 60; ++j) {
        const bool touch = Distance(dots[i]->position(), dots[j]->position()) < 1;
        begun += touch && !touched[i * 60 + j] ? 2 : 0;
        touched[i * 60 + j] = touch;
      }
    ASSERT_EQ(Step().size(), begun);
  }
}

}  // namespace
}  // namespace engine
