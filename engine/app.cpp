/*
 * Drives the one running game frame by frame. Launch opens the store and builds the first scene,
 * Frame advances time, input, steps, routines and layout in a fixed order, and Quit takes
 * everything down so that Launch may follow. Whether the game is paused, focused or covered is
 * kept apart, and all three decide whether a frame is played. Work from other threads comes in
 * through Post, whose list is the one piece of state here behind a lock.
 */
#include "engine/app.h"

#include <algorithm>
#include <atomic>
#include <mutex>

#include "engine/input.h"
#include "engine/store.h"
#include "engine/time.h"
#include "engine/world.h"

namespace engine {
namespace {

using Work = std::vector<std::function<void()>>;

struct Running {
  bool launched = false, asked_to_quit = false, paused = false, focused = true, covered = false;
  bool played = true;  // in the last frame
  std::string link;
  std::vector<std::function<void(const std::string&)>> on_link;
  std::function<void()> paint;
};
// Allocated and not freed, so that it can still be used while static objects are destroyed at
// exit.
Running& app = *new Running;

std::mutex& post_lock = *new std::mutex;
Work& posted = *new Work;  // by any thread

Work TakePosted() {
  // The list is taken out under the lock but run without it, so posted work may itself call Post.
  const std::lock_guard hold(post_lock);
  return std::exchange(posted, {});
}

void TellFocus(bool gained) {
  TellRunning("OnFocus", [&](Component& c) { WorldParts::Focus(c, gained); });
}

void TellPause(bool paused) {
  TellRunning("OnPause", [&](Component& c) { WorldParts::Pause(c, paused); });
  if (paused) Store::Get().Save();  // the system may end the game without a word from now on
}

void FixedSteps() {
  while (TakeFixedStep()) {
    TellContacts();
    ResumeRoutines(Resume::Step);
  }
}

}  // namespace

void App::Launch(Options options) {
  if (app.launched) Quit();
  Random::Seed(options.seed);
  Store::Get().Open(options.store_path);
  app.launched = true;
  const Building first_scene;
  if (options.boot) Protected(nullptr, "Boot", options.boot);
}

// While the app is paused or another has the focus, only touches and the outside world's answers get through.
void App::Frame(double real_seconds) {
  const bool playing = !app.paused && app.focused && !app.covered;
  const bool went_on = std::exchange(app.played, playing);  // else the time since then passed elsewhere
  // The first frame after a break counts for one fixed step at most: with a step of 0.02, five
  // seconds away are played as 0.02, not caught up.
  const double played = !playing ? 0 : went_on ? real_seconds : std::min<double>(real_seconds, Time::fixed_step);
  AdvanceTime(real_seconds, played);
  TendSounds(played, playing);
  // Taken once per frame, early: what is posted after this line waits for the next frame.
  const Work due = TakePosted();
  if (playing) ChangeSceneWhenDue();

  TakeInput();
  WatchCovered();
  DispatchKeys();
  if (!Input::Touches().empty()) DispatchPointers();
  FixedSteps();
  if (playing) StartAndFrame();

  NextMoment();
  // Runs during a pause too, so that answers from outside still arrive.
  for (const auto& work : due) Protected(nullptr, "Posted", work);
  if (playing) {
    RunDeferred();
    ResumeRoutines(Resume::Frame);
    LateFrame();
  }
  ArrangeInterface();
  if (app.paint) Protected(nullptr, "Painter", app.paint);
  NextMoment();
  if (playing) ResumeRoutines(Resume::FrameEnd);
  ClearDead();
  Store::Get().SaveWhenDue();
}

bool App::running() { return app.launched && !app.asked_to_quit; }

void App::Focus(bool gained) {
  // Noted even while covered, so that Cover knows on leaving whether to report the focus as
  // regained.
  app.focused = gained;
  if (!gained) Input::CancelAllTouches();
  if (!app.covered) TellFocus(gained);
}

bool App::focused() { return app.focused; }

void App::Pause(bool paused) {
  if (std::exchange(app.paused, paused) == paused) return;
  Input::CancelAllTouches();
  if (!app.covered) return TellPause(paused);
  if (paused) Store::Get().Save();  // what has come in since it was covered
}

void App::Cover(bool covered) {
  if (std::exchange(app.covered, covered) == covered) return;
  Input::CancelAllTouches();
  // Components lose focus before they pause, and resume before they regain it. What the window
  // itself has already taken away is not reported a second time.
  if (covered && app.focused) TellFocus(false);
  if (!app.paused) TellPause(covered);
  if (!covered && app.focused) TellFocus(true);
}

void App::OpenedWithLink(const std::string& url) {
  // With no listener yet the link is kept for TakeLink; a second one replaces the first.
  if (app.on_link.empty()) {
    app.link = url;
    return;
  }
  Post([url] {
    for (std::size_t i = 0; i < app.on_link.size(); ++i) Protected(nullptr, "Link", [&] { app.on_link[i](url); });
  });
}

std::string App::TakeLink() { return std::exchange(app.link, {}); }
void App::OnLink(std::function<void(const std::string&)> fn) { app.on_link.push_back(std::move(fn)); }
void App::AskToQuit() { app.asked_to_quit = true; }
void App::SetPainter(std::function<void()> paint) { app.paint = std::move(paint); }

void App::Post(std::function<void()> fn) {
  const std::lock_guard hold(post_lock);
  posted.push_back(std::move(fn));
}

// Components are told and the store is saved while all objects still exist. The engine's own
// records are dropped only after the objects have ended, as these may still use them on the way
// out.
void App::Quit() {
  TellRunning("OnQuit", [](Component& c) { WorldParts::Quit(c); });
  Store::Get().Save();
  EndObjects(Roots());
  Store::Get().Save();  // with what they wrote in passing
  ForgetDeferred();
  ForgetRoutines();
  ForgetScenes();
  ForgetInput();
  ForgetAnswer();
  ForgetContacts();
  ForgetTime();
  ForgetSounds();
  ClearDead();
  // The result is thrown away: work posted for this game must not run in the next.
  TakePosted();
  Running next;
  // The painter belongs to the screen, not to the game, and is carried over to the next launch.
  next.paint = std::move(app.paint);
  app = std::move(next);
}

}  // namespace engine
