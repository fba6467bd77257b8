#pragma once
#include <string>
#include <string_view>

#include "base/date_stamps.h"
#include "core/stored.h"

namespace QV {

// The day it is, for everyone who keeps days. What a player does belongs to their local day, what all players share to
// the UTC day. Days are numbered from 1 January 1970.
int Local_Day();                      // one that was played on stays, though the player flies back into yesterday
std::string Today();                  // the same, "05_03_2024"
std::string Play_Date();              // the same, "03_05_2024": as play dates are stored
Policy::DateTime Days_Ago(int days);  // from the same
int Utc_Day();
int Calendar_Day();     // as the calendar there has it, though the next was played on already
bool Clock_Is_Wrong();  // so far behind that no new day can begin: it is still the last day played
bool Day_Is_Known();    // false only while a new player's clock is wrong

// Moments are stored in UTC, since the player may travel between two of them.
std::string Now_Stamp();  // "05_03_2024 17_04_09Z"
// The same on this place's clock now; older stamps had that of the place they were made at. "Never" when unreadable.
Policy::DateStamps::Reading Read_Stamp(std::string_view stamp);

// The day stored under a key, as a number or like Today(); 0 when there is none. So is one that lies ahead of today:
// it was stored while the clock was wrong, and would hold until then.
int Stored_Day(std::string_view key, int today);

// How often something happened on the local day it is.
class StoredToday {
 public:
  constexpr StoredToday(std::string_view day, std::string_view count) : day_(day), count_(count) {}
  int Get() const { return day_.Get() == Today() ? count_.Get() : 0; }
  void Set(int count) const;
  void Raise() const { Set(Get() + 1); }

 private:
  Stored<std::string> day_;
  Stored<int> count_;
};

}  // namespace QV
