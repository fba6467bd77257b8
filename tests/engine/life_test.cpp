// How objects and components begin, run and end, and the order of a frame.
#include <unordered_set>

#include "tests/engine/playing.h"

namespace engine {
namespace {

using Life = Playing;

TEST_F(Life, WholeTreesAreCreatedThenEnabledThenStarted) {
  Object::Build("Root", {}, [&](Object& root) {
    root.add<Noting>("a").on_enable = [] { notes().push_back("(inside)"); };
    root.add_off<Noting>("never");
    Object::Make("Child", root).add<Noting>("b").late_order = -10;
    EXPECT_EQ(TakeNotes(), Lines{});
  });
  EXPECT_EQ(TakeNotes(), (Lines{"a created", "b created", "a enabled", "(inside)", "b enabled"}));
  Frames(1);
  EXPECT_EQ(TakeNotes(), (Lines{"a started", "b started", "a frame", "b frame", "b late", "a late"}));
  FindAll<Noting>()[0]->object().Destroy();
  EXPECT_EQ(TakeNotes(), (Lines{"a disabled", "b disabled", "a destroyed", "b destroyed"}));
}

TEST_F(Life, SwitchingRunsCallbacksInsideTheCall) {
  Object& o = Object::Make("O");
  o.set_active(false);
  auto& a = o.add<Noting>("a");
  a.set_enabled(false);
  o.set_active(true);
  App::Focus(false);
  EXPECT_EQ(TakeNotes(), Lines{});
  a.set_enabled(true);
  EXPECT_EQ(TakeNotes(), (Lines{"a created", "a enabled"}));
  o.set_active(false);
  Frames(1);
  EXPECT_EQ(TakeNotes(), Lines{"a disabled"});
  o.set_active(true);
  App::Focus(true);
  EXPECT_EQ(TakeNotes(), (Lines{"a enabled", "a focused"}));
  a.on_enable = [&] { a.set_enabled(false); };  // may switch itself off while it is switched on
  a.set_enabled(false), a.set_enabled(true);
  EXPECT_FALSE(a.running());
  EXPECT_EQ(TakeNotes(), (Lines{"a disabled", "a enabled", "a disabled"}));
}

TEST_F(Life, WhatTheWindowTellsUnderAnotherAppsScreenCountsOnceThatIsGone) {
  Object::Make("O").add<Noting>("a");
  Frames(1);
  TakeNotes();
  App::Cover(true);
  for (const bool back : {false, true}) App::Focus(back), App::Pause(!back);
  Frames(1);
  EXPECT_EQ(TakeNotes(), Lines{"a unfocused"});
  App::Focus(false);
  App::Cover(false);
  Frames(1);
  EXPECT_EQ(TakeNotes(), Lines{}) << "still away";
  App::Focus(true);
  Frames(1);
  EXPECT_EQ(TakeNotes(), (Lines{"a focused", "a frame", "a late"}));
}

TEST_F(Life, WhatAStartBuildsStartsInTheSameFrame) {
  auto& level = Object::Make("Level").add<Noting>("level");
  level.on_start = [] { Object::Make("Dot").add<Noting>("dot"); };
  Frames(1);
  EXPECT_EQ(TakeNotes(), (Lines{"level created", "level enabled", "level started", "dot created", "dot enabled",
                                "dot started", "level frame", "dot frame", "level late", "dot late"}));
}

TEST_F(Life, WhatIsMadeLaterInAFrameIsCompleteInItsPicture) {
  After(0, [] { Object::Make("Dot").add<Noting>("dot"); });
  Frames(1);
  EXPECT_EQ(TakeNotes(), (Lines{"dot created", "dot enabled", "dot started", "dot late"}));
  Frames(1);
  EXPECT_EQ(TakeNotes(), (Lines{"dot frame", "dot late"}));
}

TEST_F(Life, ComponentsOfOlderObjectsComeFirst) {
  Object& root = Object::Make("Root");
  Object::Make("Younger").add<Noting>("younger");
  root.add<Noting>("added later");
  Frames(1);
  TakeNotes();
  Frames(1);
  EXPECT_EQ(TakeNotes(), (Lines{"added later frame", "younger frame", "added later late", "younger late"}));
}

TEST_F(Life, AnEscapedExceptionEndsOnlyItsCall) {
  Lines failures;
  SetFailureSink([&](auto site, auto what) { failures.push_back(std::string(site) + ": " + std::string(what)); });
  auto& a = Object::Make("A").add<Noting>("a");
  a.on_frame = [] { Ref<Object>()->name(); };
  Object::Make("B").add<Noting>("b");
  a.After(0, [] { throw 5; });
  Frames(1);
  Frames(1);
  SetFailureSink({});
  EXPECT_EQ(notes().back(), "b late");
  EXPECT_EQ(failures,
            (Lines{"Noting.OnFrame: missing Object", "Noting.After: unknown error", "Noting.OnFrame: missing Object"}));
}

TEST_F(Life, OneFrameRunsInItsOrder) {
  const auto note = [](const char* what) { return [what] { notes().push_back(what); }; };
  auto& a = Object::Make("A").add<Noting>("a");
  Frames(1);
  Input::Watch(a, [&](const Touch&) { notes().push_back("touch"); });
  Input::Press(0, {});
  App::Post(note("posted"));
  struct Touching : Component {
    void OnContact(const Ref<Object>&) override { notes().push_back("contact"); }
  };
  Object::Make("One").add<Touching>().object().add<CircleCollider>();
  Object::Make("Two").add<CircleCollider>();
  a.Run([](auto said) -> Routine {
    co_await PhysicsStep{};
    said("physics")();
    co_await FrameEnd{};
    said("end")();
  }(note));
  a.Run([](auto said) -> Routine {
    co_await NextFrame{};
    said("routine")();
  }(note));
  a.Once("timer", 0, note("timer"));
  Tween::MoveLocalY(a.object(), 1, 0.001f).Then(note("tween"));
  a.After(0, note("call"));
  TakeNotes();
  Frames(1, 0.0167);
  EXPECT_EQ(TakeNotes(), (Lines{"touch", "contact", "physics", "a frame", "posted", "timer", "tween", "call", "routine",
                                "a late", "end"}));
}

TEST_F(Life, TheDestroyedAreGoneAtOnceForEveryone) {
  Object& parent = Object::Make("Parent");
  Object& child = Object::Make("Child", parent);
  const Ref<Object> ref = child;
  auto& on_child = child.add<Noting>("child");
  const Ref<Component> component = on_child;
  on_child.on_disable = [&] { EXPECT_EQ(ref->name(), "Child"); };  // its own farewell still sees it whole
  std::unordered_set<Ref<Object>> known{ref};
  const auto id = ref.id();
  bool tidied = false;
  on_child.Run([](bool* done) -> Routine {
    struct Tidy {
      bool* done;
      ~Tidy() { *done = true; }
    } tidy{done};
    co_await Seconds{9};
  }(&tidied));
  on_child.Once("timer", 0, [] { FAIL(); });
  on_child.After(0, [] { FAIL(); });
  Tween::Value(child, 0, 1, 0.01f, [](float) { FAIL(); }).Then([] { FAIL(); });

  parent.Destroy();
  EXPECT_FALSE(ref || component || child.active());
  EXPECT_TRUE(tidied);
  EXPECT_THROW(ref->name(), Missing);
  EXPECT_THROW(Object::Make("Late", ref), Missing);
  EXPECT_FALSE(FindAny<Noting>());
  EXPECT_THROW(Tween::Scale(ref, 2, 1), Missing);
  Destroy(ref), Cancel(ref);
  Frames(2);
  Object::Make("Another");  // takes its memory
  EXPECT_FALSE(ref);
  EXPECT_EQ(ref.id(), id);
  EXPECT_TRUE(known.contains(ref));
}

TEST_F(Life, LoopsMayChangeTheTreeTheyWalk) {
  Object& grid = Object::Make("Grid");
  Lines names;
  for (int i = 0; i < 9; ++i) Object::Make(std::to_string(i), grid);
  for (Object* cell : grid.children()) {
    names.push_back(cell->name());
    Object::Make("new", grid);
    cell->set_parent({});
    cell->Destroy();
  }
  EXPECT_EQ(names, (Lines{"0", "1", "2", "3", "4", "5", "6", "7", "8"}));
  EXPECT_EQ(grid.children().size(), 9u);
  for (Object* cell : grid.children()) cell->Destroy();
  EXPECT_THROW(grid.children()[0]->name(), std::out_of_range);
}

TEST_F(Life, PlacesFollowTheTree) {
  Object& ring = Object::Make("Ring");
  Object& dot = Object::Make("Dot", ring);
  ring.set_position({1, 0});
  ring.set_scale(2);
  dot.set_position({1, 0});
  EXPECT_NEAR(dot.world_position().x, 3, 1e-5);
  ring.set_angle(90);
  EXPECT_NEAR(dot.world_position().y, 2, 1e-5);
  dot.set_parent({});  // keeps its place in the world
  EXPECT_NEAR(dot.position().y, 2, 1e-5);
  EXPECT_NEAR(dot.scale().x, 2, 1e-5);
  dot.set_parent(ring);
  EXPECT_NEAR(dot.position().x, 1, 1e-5);
  dot.set_parent({}, false);
  EXPECT_NEAR(dot.world_position().x, 1, 1e-5);
  EXPECT_THROW(ring.set_parent(ring), std::invalid_argument);
}

TEST_F(Life, LookUpsFindHiddenOnesWhenAsked) {
  Object& card = Object::Make("Card");
  Object& title = Object::Make("Title", Object::Make("Rate", card));
  title.set_active(false);
  title.add_off<Quiet>();
  EXPECT_EQ(card.child("Rate/Title"), &title);
  EXPECT_FALSE(card.child("Rate/Other"));
  EXPECT_TRUE(FindAny<Quiet>());
  EXPECT_FALSE(card.find_in_children<Quiet>());
  EXPECT_TRUE(card.find_in_children<Quiet>(true));
  EXPECT_EQ(FindAll<Component>().size(), 1u);
}

TEST_F(Life, ForgottenSceneReferencesAreListed) {
  struct Card : Component {
    SceneRef<Object> title{this, "title"}, icon{this, "icon"};
  };
  Object& o = Object::Make("Rate");
  o.add<Card>().title = o;
  EXPECT_EQ(UnsetSceneRefs(), Lines{"Rate/Card.icon"});
}

TEST_F(Life, ScenesChangeOnlyAtTheStartOfAFrame) {
  const auto scene = [](const char* name) { Scenes::Add(name, [name] { Object::Make(name).add<Noting>(name); }); };
  scene("menu"), scene("game"), scene("other");
  auto& kept = Object::Make("Kept").add<Quiet>();
  kept.object().Keep();
  Scenes::OnLoaded(kept, [](const std::string& name) { notes().push_back(name + " loaded"); });
  Scenes::Load("menu");
  EXPECT_EQ(Scenes::Current(), "");
  Frames(1);
  EXPECT_EQ(TakeNotes(),
            (Lines{"menu created", "menu enabled", "menu loaded", "menu started", "menu frame", "menu late"}));

  const auto held = Scenes::Load("game", false), preloaded = Scenes::Load("other", false);
  Frames(1);
  EXPECT_FLOAT_EQ(held->progress(), 0.9f);
  TakeNotes();
  held->allowed = true;
  Frames(1);
  EXPECT_EQ(TakeNotes(), (Lines{"menu disabled", "menu destroyed", "game created", "game enabled", "game loaded",
                                "game started", "game frame", "game late"}));
  EXPECT_TRUE(held->done() && preloaded->dropped() && kept.running());
  EXPECT_EQ(Scenes::changes(), 2);
  EXPECT_THROW(Scenes::Load("none"), Missing);
}

}  // namespace
}  // namespace engine
