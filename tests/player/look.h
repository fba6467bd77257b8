#pragma once
#include <memory>

#include "game/dot_game_manager.h"
#include "game/rules/course.h"
#include "game/rules/outlook.h"

namespace QV::Policy {
class YVRun;
}

namespace player {

using QV::Policy::Foresight, QV::Policy::Outlook;

// The finger that plays, and where on the screen it rests: pixels.
constexpr int kFinger = 0;
constexpr engine::Vec2 kThumb{642, 640};

// A shot at sticks flies so far past the ring in so much of its time, and meets them so many radii below it.
constexpr double kPast = 1, kFirstPart = 1.1, kMeetsAt = 0.75;

// What can be told of the running game by looking at it now; null: nobody has learnt to look at this way to play.
std::unique_ptr<Outlook> Look(QV::DotGameManager& game, const Foresight& known);
bool Knows(QV::Policy::JJ2Ladder::Mechanic kind);

// Each way to play has one such function, in a file of its own, and a line in look.cpp.
std::unique_ptr<Outlook> Look_At_Ring(QV::DotGameManager& game, const Foresight& known);
std::unique_ptr<Outlook> Look_At_Volleys(QV::DotGameManager& game,
                                         const Foresight& known);  // KK, and all that fires alike
std::unique_ptr<Outlook> Look_At_Lanes(QV::DotGameManager& game, const Foresight& known);   // YV
std::unique_ptr<Outlook> Look_At_Sticks(QV::DotGameManager& game, const Foresight& known);  // PP
std::unique_ptr<Outlook> Look_At_Train(QV::DotGameManager& game, const Foresight& known);   // GV
std::unique_ptr<Outlook> Look_At_Orbits(QV::DotGameManager& game, const Foresight& known);  // EK
std::unique_ptr<Outlook> Look_At_Gear(QV::DotGameManager& game, const Foresight& known);    // VV
std::unique_ptr<Outlook> Look_At_Maze(QV::DotGameManager& game, const Foresight& known);    // ZE

// VV: has one seen this piece? The coloured ones of a part are known by their colours.
bool Knows_Piece(const QV::DotGameManager& game, int part, int item);
QV::Policy::YVRun Run_Of(QV::DotGameManager& game);  // YV: the board as it stands, to be played on in thought

// For all that turns: how a ring does, and the beat of the changes that come by themselves.
QV::Policy::Course Course_Of(QV::DotRotationManager& ring);
float RadiusOf(const engine::Object& dot);
engine::Vec3 Rest_Of(const QV::DotGameManager& game, const engine::Object& dot);  // once its queue has closed up
// What one touches to fire a waiting dot: the dot, or of several rings the one it is meant for.
engine::Vec3 Touch_For(const QV::DotGameManager& game, const engine::Object& dot);
void Hear_Beat(QV::DotGameManager& game, Outlook& outlook);

}  // namespace player
