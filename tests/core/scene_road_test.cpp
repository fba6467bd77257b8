/*
 * Sends the game from scene to scene and checks that one change at a time is under way.
 * LoadNextSceneAsync closes the road, further calls are ignored until isReloading is false again,
 * and whatever was scheduled in the old scene is cancelled. A preload is held until
 * Activate_Preloaded_Scene names it, and an ordinary change discards it. The last test is about
 * haptics: a press and the tap that follows it must not both shake.
 */
#include <gtest/gtest.h>

#include "core/preferences.h"
#include "tests/phone.h"

namespace QV {
namespace {

class SceneRoad : public testing::Test {
 protected:
  void SetUp() override {
    phone.Launch(Phone::kToMenu);
    // Two scenes that build nothing, so the tests see only the change itself.
    for (const char* name : {"One", "Two"}) engine::Scenes::Add(name, [] {});
  }
  Phone phone;
  QVPreferences& state() { return phone.state(); }
};

TEST_F(SceneRoad, TakesTheFirstOfTwoChangesAndStopsWhatMoves) {
  bool late = false;
  // Due after 0.2 seconds, well within the 0.5 played below, so it stays false only if the change
  // cancels it.
  engine::After(0.2f, [&] { late = true; });
  state().LoadNextSceneAsync("One");
  state().LoadNextSceneAsync("Two");
  EXPECT_TRUE(state().isReloading());
  phone.Play(0.5);
  EXPECT_EQ(engine::Scenes::Current(), "One");
  EXPECT_FALSE(state().isReloading() || late);
}

TEST_F(SceneRoad, IsOpenAgainAfterALoadThatWasDropped) {
  state().LoadNextSceneAsync("One");
  // Another load is pushed in on every frame until the road opens, so the awaited scene can be
  // dropped at any stage. The next request must still get through.
  while (state().isReloading()) {
    engine::Scenes::Load("Two");  // takes over in the frame of the release
    phone.Play(Phone::kFrame);
  }
  state().LoadNextSceneAsync("One");
  phone.Play(0.5);
  EXPECT_EQ(engine::Scenes::Current(), "One");
}

TEST_F(SceneRoad, OutlivesWhoeverAskedForTheChange) {
  state().LoadNextSceneAsync("One");
  // Clears away every root object that is not kept, as a change may be asked for by something that
  // does not live to see its end.
  for (engine::Object* object : engine::RootObjects())
    if (!object->kept()) object->Destroy();
  phone.Play(0.5);
  state().LoadNextSceneAsync("Two");
  phone.Play(0.5);
  EXPECT_EQ(engine::Scenes::Current(), "Two");
}

TEST_F(SceneRoad, APreloadComesWhenItIsCalledAndNeverLater) {
  state().Begin_Scene_Preload("One");
  // A wrong name is refused and leaves the held scene as it is, so "One" can still be activated
  // below.
  EXPECT_FALSE(state().Activate_Preloaded_Scene("Two"));
  phone.Play(0.3);
  EXPECT_EQ(engine::Scenes::Current(), "Menu");
  EXPECT_TRUE(state().Activate_Preloaded_Scene("One"));
  phone.Play(0.3);
  EXPECT_EQ(engine::Scenes::Current(), "One");

  state().Begin_Scene_Preload("Menu");
  state().LoadNextSceneAsync("Two");  // overtakes the held one
  phone.Play(0.5);
  EXPECT_EQ(engine::Scenes::Current(), "Two");
  EXPECT_FALSE(state().Activate_Preloaded_Scene("Menu"));
  // Once more half a second, to see that the overtaken preload does not come up late.
  phone.Play(0.5);
  EXPECT_EQ(engine::Scenes::Current(), "Two");
}

TEST_F(SceneRoad, EverySceneIsWired) {
  for (const char* scene : {"Menu", "Game"}) {
    state().LoadNextSceneAsync(scene);
    phone.Play(0.5);
    ASSERT_EQ(engine::Scenes::Current(), scene);
    for (const std::string& forgotten : engine::UnsetSceneRefs()) ADD_FAILURE() << scene << ": " << forgotten;
  }
}

TEST_F(SceneRoad, ATapAnswersOnce) {
  const auto shakes = [] { return engine::Haptics::TakePlayed().size(); };
  // Taking the played shakes also empties the list, so each count covers only what happened since
  // the last call.
  shakes();
  // A tap 0.3 seconds after the release belongs to the press and stays silent; after 0.6 seconds
  // it shakes by itself. A cancelled press silences nothing, so the tap below shakes at once.
  for (const auto& [pause, expected] : {std::pair(0.3, 0u), std::pair(0.6, 1u)}) {
    state().Press_Down_Feedback();
    EXPECT_EQ(shakes(), 1u);
    state().Press_Released();
    phone.Play(pause);
    state().Menu_Tap();
    EXPECT_EQ(shakes(), expected) << pause;
  }
  state().Press_Down_Feedback();
  state().Press_Cancelled();
  shakes();
  state().Menu_Tap();
  EXPECT_EQ(shakes(), 1u);
}

}  // namespace
}  // namespace QV
