// Plays levels as in a phone's window, from the menu's Play through an attempt's end to what follows it, each frame
// drawn by a card that takes no time. Tells those of which a frame costs the game's own thread more than it may.
//   smooth            all levels, four at a time
//   smooth LEVEL …    only these
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <ctime>
#include <functional>

#include "engine/engine.h"
#include "engine/screen/screen.h"
#include "game/probe.h"
#include "game/rules/jj2_ladder.h"
#include "tests/driver/driver.h"
#include "tests/player/hand.h"

namespace {

constexpr double kFrame = 12, kFirst = 24;  // milliseconds; the first frames of a scene make it
constexpr int kMaking = 12;                 // so many
constexpr long kMemory = 200;               // MB
constexpr rlim_t kAtMost = 8'000'000'000;   // bytes, or the machine suffers
constexpr int kSideBySide = 4;

double Milliseconds() {  // that this thread has worked
  timespec time;
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

class Watch {
 public:
  // Both ends of a level are drawn: who looks mostly passes it, who only fumbles fails.
  bool Play(const std::string& level) {
    const bool played = Attempt(level, true) && Attempt(level, false);
    rusage used{};
    getrusage(RUSAGE_SELF, &used);
    const long memory = used.ru_maxrss / 1024;
    const bool good = played && usual_ <= kFrame && first_ <= kFirst && memory <= kMemory;
    std::printf("%s level %s: %.0f ms at most %s, %.0f ms for the first of a scene, %ld MB%s\n", good ? "ok " : "BAD",
                level.c_str(), usual_, when_, first_, memory, played ? "" : ", not played to its end");
    return good;
  }

 private:
  bool Attempt(const std::string& level, bool looks) {
    constexpr int kSoon = 60 * 10, kLong = 60 * 60, kAfter = 60 * 7;  // frames
    QV::Driver driver;
    for (const std::string& command : {std::string("screen 1284 2778"), std::string("store install_date=01_02_2026"),
                                       "store currentLevel=" + level, std::string("launch")})
      driver.Do(command);
    engine::OpenOffscreen(1284, 2778);
    if (!Frames("before", kSoon, [] { return QV::Probe().scene == "Menu"; })) return false;
    Frames("before", 100);
    driver.Do("tap Play_Button");
    if (!Frames("before", kSoon, [] { return QV::Probe().scene == "Game"; })) return false;
    const auto over = [] { return QV::Probe().over; };
    player::Hand hand(1);
    int frame = 0;
    const bool ended = (looks && Frames("in play", kLong, [&] { return over() || (hand.Act(), false); })) ||
                       Frames("in play", kLong, [&] { return over() || (Fumble(frame++), false); });
    Frames(looks ? "after the end" : "after a fail", kAfter);
    return ended;
  }

  // Taps, holds and drags there and back, each time elsewhere.
  static void Fumble(int frame) {
    const int at = frame % 24, touch = frame / 24;
    const engine::Vec2 place{static_cast<float>(150 + touch % 5 * 200 + 20 * std::min(at, 20 - at)),
                             static_cast<float>(700 + touch / 5 % 6 * 220)};
    if (at == 0) engine::Input::Press(0, place);
    if (at < 20) engine::Input::MoveTo(0, place);
    if (at == 20) engine::Input::Release(0);
  }

  // So many, or until that holds.
  bool Frames(
      const char* when, int most, const std::function<bool()>& until = [] { return false; }) {
    for (int i = 0; i < most; ++i) {
      if (until()) return true;
      Frame(when);
    }
    return false;
  }

  void Frame(const char* when) {
    const double before = Milliseconds();
    engine::App::Frame(1 / 60.0);
    const double took = Milliseconds() - before;
    const auto now = QV::Probe();
    if (std::exchange(attempt_, now.attempt) != now.attempt || std::exchange(scene_, now.scene) != now.scene)
      since_ = 0;
    if (since_++ < kMaking)
      first_ = std::max(first_, took);
    else if (took > usual_)
      usual_ = took, when_ = when;
  }

  std::string scene_;
  const char* when_ = "";
  std::uint64_t attempt_ = 0;
  int since_ = 0;
  double usual_ = 0, first_ = 0;
};

// Each in a process of its own: what one leaves in memory does not count for the next.
int PlayAll(const char* self) {
  int bad = 0, running = 0, status = 0;
  const auto end_one = [&] { --running, wait(&status), bad += status != 0; };
  for (int level = 1; level <= QV::Policy::JJ2Ladder::kLevels; ++level) {
    if (running == kSideBySide) end_one();
    if (++running; fork() == 0) execl(self, self, std::to_string(level).c_str(), nullptr);
  }
  while (running > 0) end_one();
  std::printf("%d levels hold the picture up\n", bad);
  return bad;
}

}  // namespace

int main(int count, char** words) {
  if (count == 1) return PlayAll("/proc/self/exe") != 0;
  const rlimit most{kAtMost, kAtMost};
  setrlimit(RLIMIT_AS, &most);
  bool good = true;
  for (int i = 1; i < count; ++i) good &= Watch().Play(words[i]);
  return !good;
}
