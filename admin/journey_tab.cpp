#include <algorithm>

#include "admin/admin_testing_view.h"
#include "admin/page.h"
#include "base/numbers.h"
#include "core/secure_prefs.h"
#include "policy/rules/journey_day.h"

namespace QV {

using Policy::ExpJourney;

// One section is open at most.
void QVAdminTestingView::Draw_Journey_Tab(Page& page) {
  for (auto first = scenarios.begin(); first != scenarios.end();) {
    const std::string section = first->Section;
    const auto last = std::find_if(first, scenarios.end(), [&](const Scenario& s) { return s.Section != section; });
    const bool open = section == open_section;
    page.Section(Policy::Upper(section) + "      " + Policy::Text(static_cast<int>(last - first)), open, [=, this] {
      open_section = open ? "" : section;
      Scroll_To_Top();
    });
    if (open) {
      if (section == kExpJourney) Draw_Exp_Journey_Steps(page);
      for (auto scenario = first; scenario != last; ++scenario) {
        page.Card();
        page.Item(scenario->Name, [this, scenario] { Apply_And_Quit(*scenario); });
        page.Note(scenario->Describes);
        page.End_Card(6);
      }
      page.Gap(8);
    }
    first = last;
  }
}

// Where the tester is on the typical first month, and the way on.
void QVAdminTestingView::Draw_Exp_Journey_Steps(Page& page) {
  std::string now = Test_Active() ? ZSecurePrefs::GetString("admin_exp_journey_point") : "";
  if (ExpJourney::IndexOf(now) < 0) now.clear();
  page.Card();
  page.Heading("NOW: " + (now.empty() ? "not on the journey" : now));
  if (const int next = ExpJourney::NextIndex(now); next < 0) {
    page.Note("Last point reached. RESTORE TO NORMAL (top) ends the journey.");
  } else if (const Scenario* step = Find_Scenario(ExpJourney::Points()[static_cast<std::size_t>(next)].Name)) {
    page.Item("NEXT  >  " + step->Name, [this, step] { Apply_And_Quit(*step); });
  }
  page.Note(
      "D = days PLAYED (what the staged reveal, the pass and fail curves and the D7 ad offset read). Each point is a "
      "player who has played every day since install, at the US iOS 7.1.5 median level for that day played - players "
      "still playing then, so later days run ahead of the install base. D1+ arrives as the first launch of the "
      "day.\n\nThe app closes - reopen it to arrive. Your MODES choices carry over; JOURNEY DAY goes back to LIVE, "
      "because the days are real now.");
  page.End_Card(4);
}

}  // namespace QV
