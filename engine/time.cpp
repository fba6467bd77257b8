/*
 * Keeps the game's clocks, the date and the random numbers. AdvanceTime opens a frame and adds its
 * time to the clocks; TakeFixedStep then takes whole steps out of the game time gathered, and the
 * Time getters read the same shared record. The date comes from the system until Clock::Set
 * replaces it, after which it moves with the real time of the frames.
 */
#include "engine/time.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <ctime>
#include <optional>
#include <random>

#include "engine/world.h"

namespace engine {
namespace {

using QV::Policy::DateTime;

struct Now {
  float delta = 0, unscaled_delta = 0, real_delta = 0, scale = 1;
  double game = 0, unscaled = 0, real = 0, unstepped = 0;
  std::int64_t frame = 0, moment = 0, frame_began = 0;
};
Now now;

struct StoppedClock {
  DateTime utc;
  double at;  // real time
  int offset_minutes;
};
std::optional<StoppedClock> stopped;

int MachineOffset(std::time_t at) {
  std::tm local{};
  tzset();  // the player may have travelled
  localtime_r(&at, &local);
  return static_cast<int>(local.tm_gmtoff / 60);
}

std::uint64_t state = 1;

// SplitMix64: the state moves by an odd constant, so it passes through all 64-bit values before it
// repeats, and the lines below mix its bits. The same seed gives the same sequence.
std::uint64_t Next() {
  std::uint64_t z = state += 0x9E3779B97F4A7C15;
  z = (z ^ z >> 30) * 0xBF58476D1CE4E5B9;
  z = (z ^ z >> 27) * 0x94D049BB133111EB;
  return z ^ z >> 31;
}

}  // namespace

// Real time counts in full, while played time is capped: with a cap of 0.1, a frame of 0.5 s moves
// the game by 0.1 at scale 1. At scale 0 only the game's time stands still.
void AdvanceTime(double real_seconds, double played) {
  const double real = std::max(real_seconds, 0.0);
  now.real += real;
  now.real_delta = static_cast<float>(real);
  ++now.frame;
  now.frame_began = ++now.moment;
  now.unscaled_delta = std::clamp(static_cast<float>(played), 0.0f, Time::max_delta);
  now.delta = now.unscaled_delta * now.scale;
  now.unscaled += now.unscaled_delta;
  now.game += now.delta;
  now.unstepped += now.delta;
}

// To be called until it answers false. With a step of 0.25 and 0.6 gathered, it grants two steps
// and leaves 0.1 for later frames.
bool TakeFixedStep() {
  if (now.unstepped < Time::fixed_step) return false;
  now.unstepped -= Time::fixed_step;
  ++now.moment;
  return true;
}

std::int64_t Moment() { return now.moment; }
std::int64_t FrameBegan() { return now.frame_began; }
void NextMoment() { ++now.moment; }

void ForgetTime() {
  // Must come before the clocks are cleared: a set date is carried up to now and then counted from
  // real time 0, so it doesn't jump back.
  if (stopped) stopped->utc = Clock::Utc(), stopped->at = 0;
  now = {};
  Time::max_delta = 0.1f;
}

float Time::delta() { return engine::now.delta; }
float Time::unscaled_delta() { return engine::now.unscaled_delta; }
float Time::real_delta() { return engine::now.real_delta; }
double Time::now() { return engine::now.game; }
double Time::unscaled_now() { return engine::now.unscaled; }
double Time::real_now() { return engine::now.real; }
std::int64_t Time::frame() { return engine::now.frame; }
float Time::scale() { return engine::now.scale; }
void Time::set_scale(float scale) { engine::now.scale = std::max(scale, 0.0f); }

DateTime Clock::Utc() {
  if (stopped) return stopped->utc.AddSeconds(now.real - stopped->at);
  using namespace std::chrono;
  const auto since_1970 = duration_cast<microseconds>(system_clock::now().time_since_epoch()).count();
  // Ten ticks make a microsecond, and day 0 is the start of 1970.
  return {DateTime::FromDayNumber(0).ticks + since_1970 * 10};
}

DateTime Clock::ToLocal(DateTime utc) {
  const auto seconds = (utc.ticks - DateTime::FromDayNumber(0).ticks) / DateTime::kSecond;
  // The machine's offset is asked for the moment in question, so summer time is respected; a set
  // clock has one offset for all dates.
  const int minutes = stopped ? stopped->offset_minutes : MachineOffset(static_cast<std::time_t>(seconds));
  return {utc.ticks + minutes * DateTime::kMinute};
}

DateTime Clock::Local() { return ToLocal(Utc()); }

int Clock::OffsetMinutes() {
  const DateTime utc = Utc();
  return static_cast<int>((ToLocal(utc).ticks - utc.ticks) / DateTime::kMinute);
}

void Clock::Set(DateTime utc, int offset_minutes) { stopped = {utc, now.real, offset_minutes}; }
void Clock::Reset() { stopped.reset(); }

// A seed of 0 asks for a random one, whose 32 bits are repeated in both halves of the state.
void Random::Seed(std::uint64_t seed) { state = seed ? seed : std::random_device{}() * 0x100000001ull; }

// High is excluded. The upper 32 bits of a draw are scaled to the width: for 0 to 6, a draw of
// 0x80000000 gives 3. An empty range answers low and uses up no number.
int Random::Range(int low, int high) {
  if (high <= low) return low;
  const auto width = static_cast<std::uint64_t>(static_cast<std::int64_t>(high) - low);
  return static_cast<int>(low + static_cast<std::int64_t>((Next() >> 32) * width >> 32));
}

// 24 bits, as many as a float holds exactly, divided by the largest such value: both 0 and 1 can
// come up.
float Random::Unit() { return static_cast<float>(Next() >> 40) / 16777215.0f; }

float Random::Range(float low, float high) { return low + (high - low) * Unit(); }

// A version 4 UUID: the fixed 4 is the version and 0x8000 sets the variant. It draws from the
// seeded sequence, so equal seeds give equal ids.
std::string Random::Guid() {
  const std::uint64_t a = Next(), b = Next();
  char text[37];
  std::snprintf(text, sizeof text, "%08x-%04x-4%03x-%04x-%012llx", static_cast<unsigned>(a >> 32),
                static_cast<unsigned>(a >> 16 & 0xFFFF), static_cast<unsigned>(a & 0xFFF),
                static_cast<unsigned>(0x8000 | (b >> 48 & 0x3FFF)),
                static_cast<unsigned long long>(b & 0xFFFFFFFFFFFF));
  return text;
}

}  // namespace engine
