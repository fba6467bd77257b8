// Plays levels on all cores and tells what each asks of a player.
//   grade          every level that the master sequence can reach
//   grade kk 1,16  these of a mechanic's own table; all of it without numbers. jj: the classic table
#include "tests/player/grade.h"

#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <set>
#include <string>
#include <thread>
#include <vector>

#include "game/rules/classic_level.h"
#include "policy/rules/numbers.h"

namespace {

using QV::Policy::JJ2Ladder;
using Kind = JJ2Ladder::Mechanic;

struct Judged {
  int row;
  player::Grade grade;
};

constexpr int kOwnLevels = 300;  // of every mechanic but the classic one

std::vector<JJ2Ladder::Row> Asked(Kind mechanic, const std::string& numbers) {
  std::vector<JJ2Ladder::Row> rows, reachable = player::Reachable();
  const auto add = [&](int source) {
    const auto known = std::ranges::find_if(
        reachable, [&](const JJ2Ladder::Row& row) { return row.Mechanic == mechanic && row.Source == source; });
    rows.push_back(known != reachable.end() ? *known
                                            : JJ2Ladder::Row{.Level = 100, .Mechanic = mechanic, .Source = source});
  };
  const int levels = mechanic == Kind::JJ ? QV::Policy::ClassicTable::kLevels : kOwnLevels;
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

std::vector<double> Ranks(const std::vector<double>& values) {
  std::vector<double> ranks;
  for (double value : values) {
    const auto less = std::ranges::count_if(values, [&](double other) { return other < value; });
    ranks.push_back(static_cast<double>(less) + static_cast<double>(std::ranges::count(values, value) - 1) / 2);
  }
  return ranks;
}

// -1: each level that aims higher leaves less time for its hardest tap; 0: the two have nothing in common. Lessons are
// easy wherever they come and don't count.
double Correlation(const std::vector<double>& targets, const std::vector<double>& windows) {
  const auto x = Ranks(targets), y = Ranks(windows);
  const double middle = (static_cast<double>(x.size()) - 1) / 2;
  double both = 0, xx = 0, yy = 0;
  for (std::size_t i = 0; i < x.size(); ++i) {
    both += (x[i] - middle) * (y[i] - middle);
    xx += (x[i] - middle) * (x[i] - middle);
    yy += (y[i] - middle) * (y[i] - middle);
  }
  return xx * yy > 0 ? both / std::sqrt(xx * yy) : 0;
}

}  // namespace

int main(int argc, char** argv) {
  const auto table = argc > 1 ? JJ2Ladder::WithCode(argv[1]) : std::nullopt;
  if (argc > 1 && (!table || !player::Skill_For(JJ2Ladder::NameOf(*table)))) {
    std::printf("the player has not learnt %s\n", argv[1]);
    return 2;
  }
  const auto rows = table ? Asked(*table, argc > 2 ? argv[2] : "") : player::Reachable();
  const auto grades = Judge(rows);
  std::puts("level  plays     target  window  forgives  longest wait  whole");
  for (std::size_t i = 0; i < rows.size(); ++i) {
    const auto& row = rows[i];
    const auto& grade = grades[i];
    std::printf("%5d  %-3s%5d  %6.2f  %4.0f ms   %4.0f ms      %6.1f s  %4.0f s%s\n", row.Level,
                std::string(JJ2Ladder::NameOf(row.Mechanic)).c_str(), row.Source, row.Target, grade.window * 1000,
                grade.forgives * 1000, grade.wait, grade.seconds, grade.seconds > 0 ? "" : "  NOT PASSED");
  }
  std::set<Kind> played;
  for (const auto& row : rows) played.insert(row.Mechanic);
  for (Kind mechanic : played) {
    std::vector<double> targets, windows;
    for (std::size_t i = 0; i < rows.size(); ++i)
      if (rows[i].Mechanic == mechanic && rows[i].Target > 0 && !rows[i].Teaches) {
        targets.push_back(rows[i].Target);
        windows.push_back(grades[i].window);
      }
    if (targets.size() > 2)
      std::printf("%s: rank correlation of window and target %.2f\n", JJ2Ladder::NameOf(mechanic).data(),
                  Correlation(targets, windows));
  }
}
