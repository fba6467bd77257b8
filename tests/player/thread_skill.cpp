// Boards on which the finger draws: nothing is aimed at, it leads by itself.
#include "engine/engine.h"
#include "tests/player/skill.h"
#include "tests/player/thread_finger.h"

namespace player {
namespace {

class DrawingSkill final : public Skill {
 public:
  void Begin() override {}
  void See(const QV::GameProbe&) override {}
  void Tapped(const Aim&) override {}
  std::optional<Aim> Next(const QV::GameProbe&, double) override {
    finger_.Act(*engine::FindAny<QV::DotGameManager>());
    return {};
  }

 private:
  ThreadFinger finger_{ThreadHand::Sure(), 1};
};

}  // namespace

std::unique_ptr<Skill> Drawing_Skill() { return std::make_unique<DrawingSkill>(); }

}  // namespace player
