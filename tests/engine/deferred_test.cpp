// Tweens, delayed calls, named timers and routines: when they run and what stops them.
#include "tests/engine/playing.h"

namespace engine {
namespace {

constexpr double kFrame = 1 / 60.0;

class Deferred : public Playing {
 protected:
  void SetUp() override {
    Playing::SetUp();
    owner = Object::Make("Owner").add<Quiet>();
    dot = Object::Make("Dot");
  }
  static std::function<void()> Say(const char* what) {
    return [what] { notes().push_back(what); };
  }
  Ref<Quiet> owner;
  Ref<Object> dot;
};

TEST_F(Deferred, CancelAllStopsTweensAndCallsButNotTimersAndRoutines) {
  const auto routine = owner->Run([](auto said) -> Routine {
    co_await Seconds{0.05f};
    said();
  }(Say("routine")));
  owner->Once("timer", 0.05f, Say("timer"));
  owner->After(0.05f, Say("stopped"));
  After(0.05f, Say("stopped"));
  Tween::MoveLocalY(dot, 1, 0.05f).Then(Say("stopped"));

  Object& alert = Object::Make("Alert");
  ExemptFromCancelAll(alert);
  Tween::Scale(Object::Make("Card", alert), 2, 0.05f).Then(Say("exempt tween"));
  alert.add<Quiet>().After(0.05f, Say("exempt call"));

  After(0.02f, [&] {  // from inside a delayed call; what starts right after it lives
    CancelAll();
    After(0.01f, Say("new call"));
    Tween::MoveLocalY(dot, 3, 0.01f).Then(Say("new tween"));
  });
  Frames(8);
  std::sort(notes().begin(), notes().end());
  EXPECT_EQ(TakeNotes(), (Lines{"exempt call", "exempt tween", "new call", "new tween", "routine", "timer"}));
  EXPECT_EQ(dot->position().y, 3);
  EXPECT_FALSE(routine.running());
}

TEST_F(Deferred, AnObjectsCancelStopsWhatIsBoundToIt) {
  Quiet& on_dot = dot->add<Quiet>();
  on_dot.After(0, Say("the component's call"));
  After(dot, 0, Say("bound"));
  Tween::Scale(dot, 2, 0.01f).Then(Say("tween"));
  Tween::Value(dot, 0, 1, 0.01f, [](float) { notes().push_back("value"); });
  Cancel(dot);
  Frames(2);
  EXPECT_EQ(TakeNotes(), Lines{"the component's call"});
  EXPECT_EQ(dot->scale().x, 1);
}

TEST_F(Deferred, NothingRunsInsideItsCaller) {
  const DelayId call = owner->After(0, Say("call"));
  Tween::MoveLocalY(dot, 5, 0).Then(Say("arrived"));
  EXPECT_EQ(dot->position().y, 5);  // a move of no length applies at once
  EXPECT_EQ(TakeNotes(), Lines{});
  const DelayId slide = Tween::MoveLocalY(dot, 0, 0.1f).id();  // and the next one starts from there
  EXPECT_NE(call, slide);
  Frames(1);
  EXPECT_EQ(TakeNotes(), (Lines{"arrived", "call"}));
  EXPECT_GT(dot->position().y, 3);
  EXPECT_TRUE(Pending(slide) && !Pending(call) && !Pending(-1));
  Cancel(slide), Cancel(call), Cancel(-1);
  const float y = dot->position().y;
  Frames(9);
  EXPECT_EQ(dot->position().y, y);
}

TEST_F(Deferred, WhatStartsBeforeStepFourMovesInTheSameFrame) {
  auto& actor = Object::Make("Actor").add<Noting>("actor");
  Object& late = Object::Make("Late");
  actor.on_start = [&] {
    Tween::MoveLocalY(dot, 60, 1);
    After(0, [] { FAIL() << "a call never comes in the frame that made it"; });
    CancelAll();
    Tween::MoveLocalY(dot, 60, 1);
    actor.Once("timer", 0, [&] { Tween::MoveLocalY(late, 60, 1); });
  };
  Frames(1);
  EXPECT_NEAR(dot->position().y, 1, 1e-3);
  Frames(1);
  EXPECT_NEAR(late.position().y, 0, 1e-3);
  Frames(1);
  EXPECT_NEAR(late.position().y, 1, 1e-3);
}

TEST_F(Deferred, TweensStartLateComeBackAndRunTogether) {
  Tween::MoveLocalX(dot, 10, 0.1f).Delay(0.1f);
  Tween::MoveLocalY(dot, 1, 0.1f).PingPong(1).Then(Say("back"));
  dot->set_x(4);  // the start is what is found when it starts
  Frames(6, 1 / 60.0);
  EXPECT_NEAR(dot->position().y, 1, 0.02);
  EXPECT_EQ(dot->position().x, 4);
  Frames(6);
  EXPECT_EQ(TakeNotes(), Lines{"back"});
  EXPECT_EQ(dot->position().y, 0);
  EXPECT_EQ(dot->position().x, 10);

  float highest = 0;
  Tween::Value({}, 0, 1, 0.5f, [&](float v) { highest = std::max(highest, v); }).Ease(Ease::OutBack);
  Frames(40);
  EXPECT_NEAR(highest, 1.1, 0.01);  // unclamped
}

TEST(Eases, LeaveFromZeroAndArriveAtOne) {
  const struct {
    Ease ease;
    float half;
  } cases[] = {{Ease::Linear, 0.5f},     {Ease::InSine, 0.2929f},  {Ease::OutSine, 0.7071f}, {Ease::InOutSine, 0.5f},
               {Ease::InQuad, 0.25f},    {Ease::OutQuad, 0.75f},   {Ease::InOutQuad, 0.5f},  {Ease::InCubic, 0.125f},
               {Ease::OutCubic, 0.875f}, {Ease::InOutCubic, 0.5f}, {Ease::OutBack, 1.0877f}, {Ease::InBack, -0.0877f}};
  for (const auto& c : cases) {
    EXPECT_NEAR(Eased(c.ease, 0.5f), c.half, 1e-4) << static_cast<int>(c.ease);
    EXPECT_NEAR(Eased(c.ease, 1e-4f), 0, 1e-3);
    EXPECT_NEAR(Eased(c.ease, 0.9999f), 1, 1e-3);
  }
  EXPECT_EQ(Eased(Ease::Spring, 1), 1);
}

TEST_F(Deferred, NamedTimersKeepTheirBeat) {
  int beats = 0;
  owner->Repeat("beat", 0.05f, 0.1f, [&] { ++beats; });
  owner->Repeat("once", 0.05f, 0, Say("once"));
  owner->Once("twice", 0.1f, Say("never")), owner->Once("twice", 0.2f, Say("never"));
  owner->CancelTimer("twice");  // all of that name
  owner->set_enabled(false);    // keeps them
  Frames(60);
  EXPECT_EQ(beats, 10);
  EXPECT_EQ(TakeNotes(), Lines{"once"});
  EXPECT_TRUE(owner->TimerPending("beat") && !owner->TimerPending("once"));
  owner->Once("rearmed", 0.01f, [&] { owner->Once("rearmed", 0.01f, Say("again")); });
  owner->CancelTimer("beat");
  Frames(4);
  EXPECT_EQ(beats, 10);
  EXPECT_EQ(TakeNotes(), Lines{"again"});
}

Routine Steps(const char* name, Lines& said) {
  said.push_back(std::string(name) + " 1");
  co_await NextFrame{};
  said.push_back(std::string(name) + " 2");
  co_await Seconds{0.04f};
  said.push_back(std::string(name) + " 3");
}

TEST_F(Deferred, RoutinesWaitForOneAnother) {
  const auto inner = owner->Run(Steps("inner", notes()));
  const auto outer = owner->Run([](RoutineId other, auto said) -> Routine {
    co_await other;
    said();
    co_await other;  // over already: no wait
    throw std::runtime_error("ends only this one");
  }(inner, Say("outer")));
  EXPECT_EQ(TakeNotes(), Lines{"inner 1"});
  Frames(1);
  EXPECT_EQ(TakeNotes(), Lines{"inner 2"});
  Frames(3);
  EXPECT_EQ(TakeNotes(), (Lines{"inner 3", "outer"}));
  EXPECT_FALSE(inner.running() || outer.running());

  owner->Run(Steps("stopped", notes())).Stop();
  owner->object().set_active(false);
  EXPECT_FALSE(owner->Run(Steps("refused", notes())).running());
  Frames(2);
  EXPECT_EQ(TakeNotes(), Lines{"stopped 1"});
}

TEST_F(Deferred, WorkMayEndItsOwnObject) {
  Tween::Value(dot, 0, 1, 0.01f, [this](float) { dot->Destroy(); }).Then([] { FAIL(); });
  owner->Run([](Ref<Object> o) -> Routine {
    co_await NextFrame{};
    o->Destroy();
    notes().push_back("finishes its step");
    co_await NextFrame{};
    notes().push_back("but goes no further");
  }(owner->object()));
  Frames(3);
  EXPECT_EQ(TakeNotes(), Lines{"finishes its step"});
}

TEST_F(Deferred, PausedTimeIsNotPlayed) {
  Tween::MoveLocalY(dot, 1, 1);
  App::Frame(30);  // a long frame counts the most it may
  EXPECT_NEAR(dot->position().y, 0.1, 1e-4);
  App::Pause(true);
  App::Post(Say("answer"));
  Frames(10);
  EXPECT_NEAR(dot->position().y, 0.1, 1e-4);
  EXPECT_EQ(TakeNotes(), Lines{"answer"});
  App::Pause(false);
  App::Frame(3600);  // the phone let none come until now: it lasts as long as any other
  EXPECT_NEAR(dot->position().y, 0.1167, 1e-4);
  Time::set_scale(0.5f);
  App::Frame(0.1);
  EXPECT_NEAR(dot->position().y, 0.1667, 1e-4);
  EXPECT_NEAR(Time::real_now(), 30 + 10 * kFrame + 3600 + 0.1, 1e-6);
}

}  // namespace
}  // namespace engine
