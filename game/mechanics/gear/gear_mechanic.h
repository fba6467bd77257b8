#pragma once
#include <optional>
#include <vector>

#include "engine/draw.h"
#include "game/mechanic.h"
#include "game/mechanics/gear/rules/gear_flight.h"
#include "game/mechanics/step_clock.h"
#include "game/ring.h"

namespace QV {

// A climb from gear to gear, through turning pieces of the dot's own colour. The flight and its contacts are computed
// in steps of their own; the scene shows them. The ring of the scene is the top gear.
class GearMechanic final : public Mechanic {
 public:
  using Mechanic::Mechanic;
  using Dot = Ref<engine::Object>;
  using Part = Policy::GearLadder::Part;

  const Policy::GearLadder::Level* gear_level = nullptr;
  std::optional<Policy::GearBoard> gear_board;
  Policy::GearFlight gear_flight;
  double gear_clock = 0;  // seconds of the board; a retry winds it back
  StepClock gear_bank{1.0 / 600};
  bool gear_tap_pending = false;  // for the next step
  int gear_booked = 0;            // obstacles passed
  bool gear_hold = false;         // after a retry, until the next tap
  bool gear_retry_ready = false;
  engine::PicturePtr gear_medal;  // that the player carries; null: none

  struct PartView {
    Dot gear_body;                               // of a gear; the ring's hub at the top
    std::vector<Dot> gear_items;                 // the dots on its spokes, and
    std::vector<Ref<engine::Line>> gear_sticks;  // their sticks
    Dot gear_root;                               // of everything else
    std::vector<Ref<engine::Line>> gear_lines;
    std::vector<int> gear_line_marks;
    std::vector<Ref<engine::Sprite>> gear_spots;
    std::vector<int> gear_spot_marks;  // -1: ink
  };
  std::vector<PartView> gear_parts;  // one for each part of the level
  int gear_contact_mark = -1;
  Dot gear_dot, gear_contact;  // the player's, and the place where it was stopped
  Ref<engine::Line> gear_dot_stick;
  engine::Vec3 gear_origin;  // of the board, in the world

  Policy::JJ2Ladder::Mechanic kind() const override { return Policy::JJ2Ladder::Mechanic::VV; }
  std::string_view lesson(int /*source*/) const override { return "TAP TO JUMP. PASS THROUGH YOUR COLOUR"; }
  Manner manner() const override {
    return {.yaw = 0, .centres_on_hubs = false, .verdict_on_hub = false, .teaches_below = true};
  }
  void Prepare(int source) override;
  void Build(bool retrying) override;
  std::vector<Reach> In_Reach() const override { return {}; }  // the view climbs; it is built as wide as needed
  void Always() override;
  void Rings_Have_Turned() override;
  void Update() override;
  Press Touched(const Tap& tap) override;
  void Fire(const Tap& tap) override;
  int shots_left() const override;
  void Counted(const Dot& dot) override;
  void Collided(engine::Object& a, engine::Object& b) override;
  bool Can_Retry() const override { return gear_retry_ready; }
  void Retry() override;
  void Passed() override;
  bool own_places() const override { return true; }

  engine::Colour Gear_Color(int mark) const;
  double Gear_Resume_Point() const;
  int Gear_Stars_Taken() const;

 private:
  // --- the board (gear_building.cpp)
  void Build_Gear(int p);
  void Build_Obstacle(int p);
  void Build_Ring(int p);
  void Build_Cross(int p);
  void Build_Pearls(int p);
  engine::Line& Make_Piece(int p, float width, bool round_ends, int mark, std::vector<engine::Vec3> points);
  engine::Sprite& Make_Spot(int p, std::string_view name, engine::PicturePtr picture, float size, int mark);
  // --- what moves (gear_drawing.cpp)
  engine::Vec3 World(Policy::GearBoard::Point at) const;
  void Gear_Track();
  void Place(int p);
  void Paint();
  void Gear_Draw_Sticks();
  float Gear_Least_Size() const;
  float Gear_Lead() const;
  void Gear_Camera(bool snap);
  void Gear_Show_Medal();
  // --- the play (gear_mechanic.cpp)
  bool Step();  // false: the attempt is over
  void Gear_Joined();
  void Gear_Switched();
  void Gear_Star_Taken();
  engine::Object& Gear_Struck();
  void Show_Contact(Policy::GearBoard::Point at, float scale, int mark);
  void Gear_Progress();
  void Gear_Bank_Stars();
  void Light_Touch();

  std::vector<DotRotationManager::DotInfoPtr> gear_top_infos;  // the ring's records of the top gear's spokes
  DotRotationManager::DotInfoPtr gear_dot_info;                // and of the dot, once it is there
  bool update_reported = false, sticks_reported = false;
};

}  // namespace QV
