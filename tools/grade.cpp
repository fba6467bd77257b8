// Plays levels on all cores and tells what each asks of a player.
//   grade                     every level that the master sequence can reach
//   grade classic|kk|pp 1,16  these of a mechanic's own table; all of it without numbers
#include "tests/player/grade.h"

#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <map>
#include <string>
#include <thread>
#include <vector>

#include "policy/rules/numbers.h"

namespace {

using QV::Policy::JJ2Ladder;
using Kind = JJ2Ladder::Mechanic;

struct Judged {
  int row;
  player::Grade grade;
};

// Every row that can come up, where the player meets it first.
std::vector<JJ2Ladder::Row> Reachable() {
  std::map<std::pair<Kind, int>, JJ2Ladder::Row> found;
  for (int level = 1; level <= JJ2Ladder::kLevels; ++level)
    for (const auto& row : {JJ2Ladder::For(level), JJ2Ladder::Classic(level)})
      if (player::Skill_For(JJ2Ladder::NameOf(row.Mechanic))) found.try_emplace({row.Mechanic, row.Source}, row);
  std::vector<JJ2Ladder::Row> rows;
  for (const auto& [key, row] : found) rows.push_back(row);
  std::ranges::stable_sort(rows, {}, &JJ2Ladder::Row::Level);
  return rows;
}

std::vector<JJ2Ladder::Row> Asked(Kind mechanic, int levels, const std::string& numbers) {
  std::vector<JJ2Ladder::Row> rows, reachable = Reachable();
  const auto add = [&](int source) {
    const auto known = std::ranges::find_if(
        reachable, [&](const JJ2Ladder::Row& row) { return row.Mechanic == mechanic && row.Source == source; });
    rows.push_back(known != reachable.end() ? *known
                                            : JJ2Ladder::Row{.Level = 100, .Mechanic = mechanic, .Source = source});
  };
  if (numbers.empty())
    for (int source = 1; source <= levels; ++source) add(source);
  else
    for (const auto& number : QV::Policy::Split(numbers, ',')) add(std::atoi(number.c_str()));
  return rows;
}

std::vector<player::Grade> Judge(const std::vector<JJ2Ladder::Row>& rows) {
  int ends[2];
  if (pipe(ends) != 0) return {};
  const int workers = std::max(1u, std::thread::hardware_concurrency());
  for (int worker = 0; worker < workers; ++worker)
    if (fork() == 0) {
      for (std::size_t i = worker; i < rows.size(); i += workers) {
        const Judged judged{static_cast<int>(i), player::Arcade(rows[i]).Judge()};
        if (write(ends[1], &judged, sizeof judged) != sizeof judged) break;
      }
      _exit(0);
    }
  close(ends[1]);
  std::vector<player::Grade> grades(rows.size());
  for (Judged judged; read(ends[0], &judged, sizeof judged) == sizeof judged;) grades[judged.row] = judged.grade;
  while (wait(nullptr) > 0) continue;
  return grades;
}

}  // namespace

int main(int argc, char** argv) {
  const std::string table = argc > 1 ? argv[1] : "", numbers = argc > 2 ? argv[2] : "";
  const auto rows = table == "classic" ? Asked(Kind::JJ, 1452, numbers)
                    : table == "kk"    ? Asked(Kind::KK, 300, numbers)
                    : table == "pp"    ? Asked(Kind::PP, 300, numbers)
                                       : Reachable();
  const auto grades = Judge(rows);
  std::puts("level  plays     target  window  forgives  longest wait  whole");
  for (std::size_t i = 0; i < rows.size(); ++i) {
    const auto& row = rows[i];
    const auto& grade = grades[i];
    std::printf("%5d  %-3s%5d  %6.2f  %4.0f ms   %4.0f ms      %6.1f s  %4.0f s%s\n", row.Level,
                std::string(JJ2Ladder::NameOf(row.Mechanic)).c_str(), row.Source, row.Target, grade.window * 1000,
                grade.forgives * 1000, grade.wait, grade.seconds, grade.seconds > 0 ? "" : "  NOT PASSED");
  }
}
