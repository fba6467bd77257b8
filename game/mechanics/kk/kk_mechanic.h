#pragma once
#include <array>

#include "game/mechanic.h"
#include "game/mechanics/kk/rules/kk_ladder.h"

namespace QV {

// Queues on the four sides of one ring: 0 bottom, 1 left, 2 top, 3 right. A tap fires the front column, a dot from
// every side that has one there; in a choose level it fires the side that was touched.
class KKMechanic final : public Mechanic {
 public:
  using Mechanic::Mechanic;
  using Dot = Ref<engine::Object>;
  using Sides = std::array<int, 4>;  // a number for each

  Policy::KKLadder::Level kk_level;
  std::array<std::vector<Dot>, 4> kk_queues;  // front dot first
  Sides kk_queue_total{};                     // in the whole level
  float kk_dot_scale = 0.1f;
  float kk_gap = 0.475f;     // from the ring's circle to the front dots
  bool kk_pace_alt = false;  // the next volley flies at the level's other pace
  bool kk_pulse_swollen = false;
  int kk_key_queue = -1;  // the side an arrow key has chosen

  std::array<Dot, 4> kk_in_flight;            // of each side
  std::vector<Dot> kk_volley;                 // the last one
  Sides kk_volley_counts{};                   // how long the queues were before it
  int kk_volley_id = 0, kk_volley_felt = -1;  // the last one, and the last whose landing was felt
  int kk_volley_pending = 0;                  // dots of the last one that do not count yet
  bool kk_retry_ready = false;

  Policy::JJ2Ladder::Mechanic kind() const override { return Policy::JJ2Ladder::Mechanic::KK; }
  void Prepare(int source) override;
  void Build(bool retrying) override;
  void Update() override;
  Press Touched(const Tap& tap) override;
  void Fire(const Tap& tap) override;
  void Counted(const Dot& dot) override;
  void Collided(engine::Object& a, engine::Object& b) override;
  bool Can_Retry() const override { return kk_retry_ready; }
  void Retry() override;
  void Clean_Up() override;

  void KK_Fit_Camera();
  void Create_KK_Queues(const Sides& counts);
  void KK_Clear_Queues();
  engine::Vec3 KK_Queue_Position(int side, int place, const Sides& fired) const;
  Sides KK_Fired() const;
  std::vector<int> KK_Volley_For(const Tap& tap) const;

 private:
  int Side_Meant(const Tap& tap) const;
  int Last_Side(const Sides& counts, const Sides& fired) const;
  engine::Vec3 Entry(int side) const;  // where its dots meet the ring
  float Next_Flight_Seconds();
  void Send(int side, float seconds);
  void KK_Dot_Arrived(const Dot& dot, int side, int volley);
  void KK_Advance_Queue(int side, float seconds, const Sides& fired);
  void Start_Pulse();
  void Pulse_KK_Blanks();
  bool In_Volley(const Dot& dot) const;

  std::vector<int> firing;  // the sides this tap has chosen
};

}  // namespace QV
