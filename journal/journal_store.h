#pragma once
#include <array>
#include <string>
#include <string_view>
#include <utility>

#include "base/dates.h"
#include "core/component.h"
#include "core/launch.h"
#include "engine/guard.h"
#include "journal/journey_funnel.h"

// What the journal's chapters share. Nobody else includes this.
namespace QV::Journal {

using State = QVJourneyFunnel::State;
using engine::Guard;

// What the journal knows of this process alone. Times are real seconds since the start.
struct Memory {
  int attempt_level = -1;  // of the attempt being timed, -1: none
  double attempt_segment_from = 0, attempt_credited = 0;
  bool attempt_paused = false;

  int fps_frames_seen = 0;
  std::array<int, 8> fps_bucket_counts{};

  double tel_segment_started_at = -1;  // of the recorded play session, -1: none runs
  int tel_carried_seconds = 0;         // from before the session was continued
  std::string tel_last_closed_record;  // that this process may continue

  double session_opened_at = 0, last_interruptive_at = -1;
  Policy::DateTime last_play_hour_stamp;
};
extern PerLaunch<Memory> memory;

// Runs fn when there is a state object; a failure is reported under the site.
template <class Fn>
void With(State state, const char* site, Fn&& fn) {
  if (state) Guard(site, std::forward<Fn>(fn));
}

int Raise(std::string_view key, int by = 1);  // a stored count, not saved yet
int Timed_Level();                            // whose timer runs, -1: none
std::string Timer_Start();                    // in ticks
int WholeSeconds(double elapsed);             // kNever when negative or beyond every int

std::optional<bool> Send(State state, std::string_view event, int value = 0);

// The analytics event with text parameters, when there is anyone to send it.
void Log_Event(State state, std::string_view event, std::string_view name, std::string_view value);

}  // namespace QV::Journal
