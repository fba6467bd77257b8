#pragma once
#include "game/dot_game_manager.h"
#include "game/mechanics/ww/rules/ww_board.h"

namespace QV {

// A board of one or more turning rings, with their own dots and with places for the queues that feed them. Circles with
// queues, lanes and the maze are played on it. Rings are numbered as in the controller's `rings`, the main one first.
class WWRings {
 public:
  explicit WWRings(DotGameManager& game) : game(game) {}

  Policy::WWLadder::Level ww_level;
  engine::Vec3 ww_origin;  // of the level's coordinates, in the world
  float ww_dot_scale = 0.1f;
  float ww_gap = 0.475f;  // from a ring's circle to the front dots of its queues

  void Prep_WW_Board(Policy::WWLadder::Level level);  // for a mechanic's Prepare; shows the level's card too
  void WW_Build_Rings();                // for its Build: the rings in their places, and a view wide enough
  void WW_Add_Blanks();                 // the dots that are on the rings already
  std::vector<Reach> In_Reach() const;  // the rings with their largest dots
  void WW_Mirror_Labels();              // every frame: all hubs say what the main one says

  engine::Vec3 In_World(Policy::WWBoard::Point on_board) const;
  engine::Vec3 Place(int feed, int slots_back) const;
  engine::Vec3 Entry(int feed) const;  // where its dots meet their ring
  const Ref<DotRotationManager>& Ring_Fed_By(int feed) const;
  void Land(const Ref<engine::Object>& dot, int feed);  // at its entry, which the dot has reached
  int Ring_At(engine::Vec2 pixel) const;                // that a touch there means

 private:
  DotGameManager& game;
};

}  // namespace QV
