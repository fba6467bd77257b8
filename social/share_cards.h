#pragma once
#include <optional>
#include <string>

#include "core/component.h"
#include "core/launch.h"
#include "progress/rules/share_cards.h"

namespace QV {

class DotGameManager;

// The moments and boards that share cards show. The latest notable pass is stored, "fresh" until it is shared; boards
// are captured at a level's start, at a pass and at a near miss, and live as long as the process.
struct QVShareCards {
  using State = const Ref<QVPreferences>&;
  using Moment = Policy::ShareCards::Moment;
  using Board = Policy::ShareCards::Board;
  using Game = Ref<DotGameManager>;
  using Dot = Ref<engine::Object>;

  static bool Enabled(State state);
  static bool Real_Board(State state);  // cards may draw captured boards
  static bool Refined(State state);
  static bool Draws_V2(State state);  // the second design

  // --- the latest moment
  static std::optional<Moment> Note_Pass(State state, int level_passed, int tries, bool shared_from_pass);
  static bool Fresh(State state);
  static void Mark_Shared();
  static bool Claims_Just_Earned(const Moment& moment);  // it is the medal of the fresh latest card
  static Moment Latest_Or_Progress(State state);         // what a share sends now

  // --- to share the first wall passed, which is due until the player was invited
  static std::optional<Moment> Invitation(State state);
  static void Note_Invited();

  // --- other moments
  static std::optional<Moment> Near_Miss(State state);
  static Moment Progress_Moment(State state);
  static Moment Medal_Moment(State state);
  static Moment Streak_Moment(State state);
  static Moment Anniversary_Moment(State state, int years);
  static int Years_Installed();

  // --- boards, captured by the game (game/board_captures.cpp)
  struct Caption {
    int level = 0, attempt = 0, left = 0;
  };
  static void Capture_Start(Game game, bool ladder, int level);
  static void Capture_Pass(Game game, bool ladder, bool pose, Caption caption);
  static void Capture_Close(Game game, bool ladder, Caption caption, Dot a, Dot b, Dot shot);
  static void Capture_PP_Start(Game game, bool pp, int level, Dot queue_head);
  static void Capture_PP_Pass(Game game, bool pp, Caption caption);
  // The nearest stick, or the block that was hit, by its dot on the ring.
  static void Capture_PP_Close(Game game, bool pp, Caption caption, Dot shot, Dot nearest);
  static std::optional<Board> Board_For(State state, const Moment& moment);
  static Board Drawn_Board(State state, const Moment& moment);  // that one, or else a ring that stands for it

  // --- for testers: a moment of that kind, with a board that was really played
  struct Sample {
    Moment moment;
    std::string missing;  // why there is none
  };
  static Sample Try_Sample(State state, std::string_view kind);
  static std::string Readout(State state);
  static void Reset_For_Test();

 private:
  static std::optional<Board> Find_Board(State state, const Moment& moment);
  using MaybeBoard = PerLaunch<std::optional<Board>>;
  static inline MaybeBoard last_pass_board, last_close_board, last_start_board;
  static inline MaybeBoard sample_board;  // of the next card
};

}  // namespace QV
