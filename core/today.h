#pragma once
#include <string>
#include <string_view>

#include "core/stored.h"

namespace QV {

// The day it is, for everyone who keeps days. What a player does belongs to their local day, what all players share to
// the UTC day. Days are numbered from 1 January 1970.
std::string Today();      // local, "05_03_2024"
std::string Play_Date();  // local, "03_05_2024": as play dates are stored
std::string Now_Stamp();  // local, "05_03_2024 17_04_09"
int Local_Day();
int Utc_Day();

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
