// Designs the free rows of the level tables and writes them as the literal tables of the game.
//   levels kk                          every free row anew of that table
//   levels classic 0.12 30,31,64       only these, forgiving a tap 0.12 s early or late
// Rows made by hand stay as they are: edit them in the tables' ..._by_hand.inc, build, then design the free rows anew;
// the same rows by hand always give the same tables. Single levels start from the tables that this was built with:
// build again in between.
#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <string>

#include "base/numbers.h"
#include "tools/levels/classic.h"
#include "tools/levels/ek.h"
#include "tools/levels/gear.h"
#include "tools/levels/gv.h"
#include "tools/levels/kk.h"
#include "tools/levels/pp.h"
#include "tools/levels/thread.h"
#include "tools/levels/ww.h"
#include "tools/levels/ze.h"

namespace {

using namespace levels;
using QV::Policy::ClassicTable, QV::Policy::GVLadder, QV::Policy::KKLadder, QV::Policy::PPLadder, QV::Policy::WWLadder;

// Each table starts a new generator from this seed, so its rows do not depend on any other table.
// Another seed gives other rows.
constexpr int kSeed = 20;

// One overload per field type, so that the macro in Line can write any field the same way.
std::string Shown(int value) { return QV::Policy::Text(value); }
std::string Shown(float value) { return QV::Policy::Text(value); }
std::string Shown(bool value) { return value ? "true" : "false"; }

// Builds one table entry, such as {12, {.a = 1, .b = true}}, from the fields that are set.
std::string Line(int level, const ClassicPatch& p) {
  std::string row;
// The included list expands this once per field; #name turns the field's name into the text of its
// initializer.
#define FIELD(type, name, start, reset) \
  if (p.name) row += std::string(row.empty() ? "" : ", ") + "." #name " = " + Shown(*p.name);
#include "game/rules/classic_fields.inc"
#undef FIELD
  if (p.fresh_out_arrays) row += ", .fresh_out_arrays = true";
  return "{" + Shown(level) + ", {" + row + "}},\n";
}

// Designs the wished rows, all planned ones or only those asked for, and writes the table with the
// other rows unchanged. A failure leaves the earlier row in place and makes the exit code 1, but
// the file is still written.
int Classic(std::string_view, const std::vector<int>& again, double forgives) {
  SeededGenerator random(kSeed);
  // Indexed by level, so slot 0 is unused. A null entry is a level without a row and is left out
  // of the table.
  std::vector<const ClassicPatch*> rows(ClassicTable::kLevels + 1);
  for (int level = 1; level <= ClassicTable::kLevels; ++level) rows[level] = ClassicTable::RowOf(level);
  std::vector<ClassicWish> wishes;
  if (again.empty()) wishes = PlanClassic(random);
  const auto given = GivenClassicLevels();
  // Given levels are skipped even when they are asked for.
  for (int level : again)
    if (std::ranges::find(given, level) == given.end()) wishes.push_back(WishAgain(level, forgives));
  // Sized in full up front, because rows keeps pointers into it and growing it would leave them
  // dangling.
  std::vector<ClassicPatch> designed(wishes.size());
  std::set<ClassicFigure> taken;
  // Figures of the rows that stay are taken from the start; rows about to be replaced do not block
  // their own successors.
  for (int level = 1; level <= ClassicTable::kLevels; ++level)
    if (rows[level] && std::ranges::find(wishes, level, &ClassicWish::level) == wishes.end())
      taken.insert(FigureOf(*rows[level]));
  int failed = 0, attempts = 0;
  for (std::size_t i = 0; i < wishes.size(); ++i) {
    bool done = false;
    // Four rounds avoid every figure in use. The fifth passes an empty set, so a repeated figure
    // is accepted rather than no row.
    for (int round = 0; round < 5 && !done; ++round) {
      int tries = 0;
      done = DesignClassic(wishes[i], round < 4 ? taken : std::set<ClassicFigure>{}, random, designed[i], tries);
      attempts += tries;
    }
    if (done) {
      rows[wishes[i].level] = &designed[i];
      // Later wishes must avoid this figure too, so the order of the wishes affects the result.
      taken.insert(FigureOf(designed[i]));
    } else {
      ++failed;
      const auto& w = wishes[i];
      std::printf("%d: no row found (dots %d-%d, blanks %d-%d, speed %d-%d) %s", w.level, w.dots.from, w.dots.to,
                  w.blanks.from, w.blanks.to, w.speed.from, w.speed.to, Line(w.level, w.fixed).c_str());
    }
  }
  std::printf("%zu rows designed in %d attempts, %d without success\n", wishes.size() - failed, attempts, failed);
  std::string table;
  // Rows by hand are designed around but not written, as they have a file of their own.
  for (int level = 1; level <= ClassicTable::kLevels; ++level)
    if (rows[level] && !ClassicTable::ByHand(level)) table += Line(level, *rows[level]);
  std::ofstream("game/rules/classic_table.inc") << table;
  return failed ? 1 : 0;
}

// A table of a mechanic's own, beside its rules.
template <class Ladder, auto design>
int Own(std::string_view code, const std::vector<int>& again, double forgives) {
  SeededGenerator random(kSeed);
  std::string table;
  for (const auto& row : design(again, forgives, random))
    if (!Ladder::ByHand(row.Number)) table += LineOf(row);
  // The code names both folder and file: "kk" writes game/mechanics/kk/rules/kk_table.inc. The
  // path is relative, so the tool has to run from the root of the source tree.
  const std::string name(code);
  std::ofstream("game/mechanics/" + name + "/rules/" + name + "_table.inc") << table;
  return 0;
}

// Takes no level list or seconds: the whole table is designed anew each time, as for thread and
// ze.
int Gear(std::string_view, const std::vector<int>&, double) {
  SeededGenerator random(kSeed);
  std::ofstream("game/mechanics/gear/rules/gear_table.inc") << DesignGear(random);
  return 0;
}

int Thread(std::string_view, const std::vector<int>&, double) {
  SeededGenerator random(kSeed);
  std::string table;
  for (const auto& row : DesignThread(random)) table += LineOf(row);
  std::ofstream("game/mechanics/thread/rules/thread_table.inc") << table;
  return 0;
}

int Maze(std::string_view, const std::vector<int>&, double) {
  SeededGenerator random(kSeed);
  std::ofstream("game/mechanics/ze/rules/ze_table.inc") << DesignZE(random);
  return 0;
}

// Every table that is designed here, one line each.
constexpr struct {
  std::string_view name;
  // One signature for all, so that main can call any entry; designers ignore what they do not
  // need.
  int (*design)(std::string_view name, const std::vector<int>& again, double forgives);
} kTables[] = {{"classic", Classic},
               {"ek", Own<QV::Policy::EKLadder, DesignEK>},
               {"gv", Own<GVLadder, DesignGV>},
               {"kk", Own<KKLadder, DesignKK>},
               {"pp", Own<PPLadder, DesignPP>},
               {"ww", Own<WWLadder, DesignWW>},
               {"gear", Gear},
               {"thread", Thread},
               {"ze", Maze}};

}  // namespace

int main(int argc, char** argv) {
  const std::string table = argc > 1 ? argv[1] : "";
  // Text that is not a number gives 0. For classic and kk the value matters only together with a
  // list of levels.
  const double forgives = argc > 2 ? std::atof(argv[2]) : 0;
  std::vector<int> again;
  // Without a third argument the list stays empty, which the designers of single levels take as
  // the whole table.
  if (argc > 3)
    for (const auto& level : QV::Policy::Split(argv[3], ',')) again.push_back(std::atoi(level.c_str()));
  // The designer's result becomes the exit code.
  for (const auto& one : kTables)
    if (table == one.name) return one.design(one.name, again, forgives);
  std::puts("levels TABLE [forgiven seconds] [levels], where TABLE is one of");
  // data() is enough for puts here because the names are string literals and end in a null
  // character.
  for (const auto& one : kTables) std::puts(one.name.data());
  // Tells a missing or unknown table name apart from the 1 that classic returns for failed rows.
  return 2;
}
