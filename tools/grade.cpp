// Plays levels on many cores and tells what each costs an ordinary player, beside what its place asks for.
//   grade                every level that the master sequence can reach
//   grade kk 1,16        these of a mechanic's own table; without numbers those that players meet
//   grade jj 55          these of the classic table
//   grade kk 103 size=1.2,top=5 speed=60 ...    that level with other values; a list: blanks=0:90:180
//   grade yv 226 speed0=50,blanks1=0:90,count2=4,pace0=0.7    circles and queues are counted from 0
//   grade -j3 ...        on three cores
//   grade -n200 ...      by up to so many players; 40 otherwise
//   grade -windows ...   how precise and how patient one must be who plans ahead
//   grade -eyes 0,5 [12,77]    levels that can't be passed by what is in sight, in these of ten views
#include "tests/player/grade.h"

#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <map>
#include <optional>
#include <span>
#include <string>
#include <thread>
#include <vector>

#include "base/numbers.h"
#include "engine/store.h"
#include "tests/player/trial.h"

namespace {

using QV::Policy::JJ2Ladder;
using Kind = JJ2Ladder::Mechanic;

struct Wanted {
  bool windows = false;
  int workers = static_cast<int>(std::max(1u, std::thread::hardware_concurrency())), players = 40;
};

struct Job {
  JJ2Ladder::Row row;
  std::optional<std::string> changes;  // values to try in place of the table's
  int view = 0;
};

template <class Figures>
struct Judged {
  int row;
  Figures figures;
};

constexpr double kNear = 1.5;

std::vector<int> Numbers(const std::string& list) {
  std::vector<int> numbers;
  for (const auto& number : QV::Policy::Split(list, ',')) numbers.push_back(std::atoi(number.c_str()));
  return numbers;
}

std::vector<JJ2Ladder::Row> Asked(Kind mechanic, const std::string& numbers) {
  std::vector<JJ2Ladder::Row> reachable = player::Reachable();
  std::erase_if(reachable, [&](const JJ2Ladder::Row& row) { return row.Mechanic != mechanic; });
  if (numbers.empty()) return reachable;
  std::vector<JJ2Ladder::Row> rows;
  for (const int source : Numbers(numbers)) {
    const auto known = std::ranges::find(reachable, source, &JJ2Ladder::Row::Source);
    rows.push_back(known != reachable.end() ? *known
                                            : JJ2Ladder::Row{.Level = 100, .Mechanic = mechanic, .Source = source});
  }
  return rows;
}

// In processes of their own: each plays a game, and there is one game in a process. `tell` hears of each row in turn.
template <class Figures, class Measure, class Tell>
void OnAllCores(const std::vector<Job>& jobs, int workers, const Measure& measure, const Tell& tell) {
  int ends[2], turns[2];
  if (pipe(ends) != 0 || pipe(turns) != 0) return;
  for (int worker = 0; worker < workers; ++worker)
    if (fork() == 0) {
      close(turns[1]);
      for (int i = 0; read(turns[0], &i, sizeof i) == sizeof i;) {
        if (jobs[i].changes) player::Try(jobs[i].row, *jobs[i].changes);
        player::Arcade arcade(jobs[i].row);
        const Judged<Figures> judged{i, measure(arcade, jobs[i])};
        if (write(ends[1], &judged, sizeof judged) != sizeof judged) break;
      }
      _exit(0);
    }
  close(ends[1]);
  close(turns[0]);
  std::thread([&jobs, turns] {
    for (int i = 0; i < static_cast<int>(jobs.size()); ++i)
      if (write(turns[1], &i, sizeof i) != sizeof i) break;
    close(turns[1]);
  }).detach();
  std::map<int, Figures> done;
  int next = 0;
  for (Judged<Figures> judged; read(ends[0], &judged, sizeof judged) == sizeof judged;) {
    done[judged.row] = judged.figures;
    for (; done.contains(next); ++next) tell(jobs[next], done[next]);
    std::fflush(stdout);
  }
  while (wait(nullptr) > 0) continue;
}

std::vector<double> Ranks(const std::vector<double>& values) {
  std::vector<double> ranks;
  for (double value : values) {
    const auto less = std::ranges::count_if(values, [&](double other) { return other < value; });
    ranks.push_back(static_cast<double>(less) + static_cast<double>(std::ranges::count(values, value) - 1) / 2);
  }
  return ranks;
}

// 1: the same order; 0: the two have nothing in common.
double Correlation(const std::vector<double>& wished, const std::vector<double>& found) {
  const auto x = Ranks(wished), y = Ranks(found);
  const double middle = (static_cast<double>(x.size()) - 1) / 2;
  double both = 0, xx = 0, yy = 0;
  for (std::size_t i = 0; i < x.size(); ++i) {
    both += (x[i] - middle) * (y[i] - middle);
    xx += (x[i] - middle) * (x[i] - middle);
    yy += (y[i] - middle) * (y[i] - middle);
  }
  return xx * yy > 0 ? both / std::sqrt(xx * yy) : 0;
}

void Tell_Windows(const std::vector<Job>& jobs, const Wanted& wanted) {
  std::puts("level  plays     target  window  forgives  longest wait  whole");
  const auto tell = [](const Job& job, const player::Grade& grade) {
    const auto& row = job.row;
    std::printf("%5d  %-3s%5d  %6.2f  %4.0f ms   %4.0f ms      %6.1f s  %4.0f s%s\n", row.Level,
                JJ2Ladder::NameOf(row.Mechanic).data(), row.Source, row.Target, grade.window * 1000,
                grade.forgives * 1000, grade.wait, grade.seconds, grade.seconds > 0 ? "" : "  NOT PASSED");
  };
  OnAllCores<player::Grade>(
      jobs, wanted.workers, [](player::Arcade& a, const Job&) { return a.Judge(); }, tell);
}

// How well the attempts of some levels agree with their wishes.
void Sum_Up(const char* name, const std::vector<double>& wished, const std::vector<double>& found) {
  int near = 0;
  for (std::size_t i = 0; i < wished.size(); ++i)
    near += std::abs(std::log(found[i] / wished[i])) < std::log(kNear) + 1e-6;
  std::printf("%s: %d of %zu within a factor of %.1f, rank correlation %.2f\n", name, near, wished.size(), kNear,
              Correlation(wished, found));
}

void Tell_Toll(const std::vector<Job>& jobs, const Wanted& wanted) {
  std::puts("level  plays    role  attempts  wish   whole  waiting");
  std::map<std::string, std::pair<std::vector<double>, std::vector<double>>> both;
  const auto tell = [&](const Job& job, const player::Toll& toll) {
    const auto& row = job.row;
    const std::string name(JJ2Ladder::NameOf(row.Mechanic));
    const double wish = player::Wish(row), off = toll.attempts / wish;
    std::printf("%5d  %-3s%5d  %c  %8.1f  %5.1f  %4.0f s  %4.0f %%%s  %s\n", row.Level, name.c_str(), row.Source,
                row.Role, toll.attempts, wish, toll.seconds, toll.waiting * 100,
                toll.seconds == 0 ? "  NEVER PASSED"
                : off > kNear     ? "  hard"
                : off < 1 / kNear ? "  easy"
                                  : "",
                job.changes.value_or("").c_str());
    for (const auto& group : {name, std::string("all")}) {
      both[group].first.push_back(wish);
      both[group].second.push_back(toll.attempts);
    }
  };
  OnAllCores<player::Toll>(
      jobs, wanted.workers, [&](player::Arcade& a, const Job&) { return a.Measure(wanted.players); }, tell);
  for (const auto& [name, figures] : both) Sum_Up(name.c_str(), figures.first, figures.second);
}

int Tell_Unseen(const std::vector<std::string>& words, int workers) {
  std::vector<int> levels = words.size() > 1 ? Numbers(words[1]) : std::vector<int>();
  for (int level = 1; words.size() < 2 && level <= JJ2Ladder::kLevels; ++level) levels.push_back(level);
  std::vector<Job> jobs;
  for (const int view : Numbers(words.empty() ? "0,1,2,3,4,5,6,7,8,9" : words[0]))
    for (const int level : levels) jobs.push_back({JJ2Ladder::For(level), {}, view});
  int failed = 0;
  const auto pass = [](player::Arcade& a, const Job& job) { return a.Can_Be_Passed(player::View::Of(job.view)); };
  const auto tell = [&](const Job& one, bool passed) {
    if (passed) return;
    ++failed;
    std::printf("%d (%s %d) on %s\n", one.row.Level, JJ2Ladder::NameOf(one.row.Mechanic).data(), one.row.Source,
                player::View::Of(one.view).name.c_str());
  };
  OnAllCores<bool>(jobs, workers, pass, tell);
  std::printf("%d of %zu not passed\n", failed, jobs.size());
  return failed > 0;
}

}  // namespace

int main(int argc, char** argv) {
  if (!engine::ReadResource("shaders/Flat.glsl")) {
    std::puts("no assets/ near the program: without drawings nobody sees a board");
    return 2;
  }
  Wanted wanted;
  std::vector<std::string> words;
  bool eyes = false;
  for (const std::string word : std::span(argv + 1, argv + argc)) {
    if (word == "-windows")
      wanted.windows = true;
    else if (word == "-eyes")
      eyes = true;
    else if (word.starts_with("-j"))
      wanted.workers = std::max(1, std::atoi(word.c_str() + 2));
    else if (word.starts_with("-n"))
      wanted.players = std::max(1, std::atoi(word.c_str() + 2));
    else
      words.push_back(word);
  }
  if (eyes) return Tell_Unseen(words, wanted.workers);
  const auto table = words.empty() ? std::nullopt : JJ2Ladder::WithCode(words[0]);
  const auto can_play = [&](Kind kind) {
    return wanted.windows ? player::Skill_For(JJ2Ladder::NameOf(kind)) != nullptr : player::Knows(kind);
  };
  if (!words.empty() && (!table || !can_play(*table))) {
    std::printf("nobody has learnt to play %s\n", words[0].c_str());
    return 2;
  }
  auto rows = table ? Asked(*table, words.size() > 1 ? words[1] : "") : player::Reachable();
  std::map<std::string_view, int> left_out;
  std::erase_if(rows, [&](const JJ2Ladder::Row& row) {
    return !can_play(row.Mechanic) && ++left_out[JJ2Ladder::NameOf(row.Mechanic)];
  });
  std::vector<Job> jobs;
  for (const auto& row : rows) {
    if (words.size() < 3) jobs.push_back({row, {}});
    for (const auto& changes : std::span(words).subspan(std::min<std::size_t>(words.size(), 2))) {
      if (!player::Try(row, changes)) {
        std::printf("%s has no such column or value: %s\n", words[0].c_str(), changes.c_str());
        return 2;
      }
      jobs.push_back({row, changes});
    }
  }
  wanted.windows ? Tell_Windows(jobs, wanted) : Tell_Toll(jobs, wanted);
  for (const auto& [name, levels] : left_out)
    std::printf("%s: NOT MEASURED, nobody has learnt to play its %d levels\n", name.data(), levels);
}
