// The turning ring as a plain program, to be timed from outside: as fast as it goes, one fixed step a frame.
// Environment: DOTS, FRAMES, REBUILDS (so many frames build the board anew), DRAW=1 (offscreen, 540 × 960).
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <string>

#include "tools/turning_ring.h"
#ifdef DRAWN
#include "engine/screen/screen.h"
#else
#include <unistd.h>
#endif

namespace {

int Number(const char* name, int otherwise) {
  const char* text = std::getenv(name);
  return text ? std::atoi(text) : otherwise;
}

#ifndef DRAWN
int RunDrawn() {  // this program knows no graphics library; its sibling does
  const std::string drawn = std::filesystem::read_symlink("/proc/self/exe").string() + "-drawn";
  execl(drawn.c_str(), drawn.c_str(), nullptr);
  std::perror(drawn.c_str());
  return 1;
}
#endif

}  // namespace

int main() {
#ifdef DRAWN
  engine::OpenOffscreen(540, 960);
#else
  if (Number("DRAW", 0) == 1) return RunDrawn();
#endif
  const int dots = Number("DOTS", 60), frames = Number("FRAMES", 1000), rebuilds = Number("REBUILDS", 0);
  engine::App::Options options;
  options.sound = false;
  options.seed = 1;
  options.boot = [&] { turning_ring::Build(dots); };
  engine::App::Launch(std::move(options));
  for (int i = 0; i < frames; ++i) {
    if (i < rebuilds) turning_ring::Rebuild(dots);
    engine::App::Frame(engine::Time::fixed_step);
    if (i == 0) std::puts("first frame done"), std::fflush(stdout);
  }
  std::printf("overlaps %d\n", turning_ring::overlaps());
  engine::App::Quit();
}
