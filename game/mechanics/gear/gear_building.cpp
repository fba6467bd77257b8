// The board of a climb: gears, and coloured pieces between them.
#include <algorithm>
#include <cmath>
#include <map>

#include "core/preferences.h"
#include "core/reliability.h"
#include "engine/engine.h"
#include "game/board_pieces.h"
#include "game/dot_game_manager.h"
#include "game/mechanics/gear/gear_mechanic.h"
#include "game/outcome/game_hud.h"
#include "game/outcome/iso_view.h"
#include "game/sticks.h"

namespace QV {
namespace {

using Policy::GearBoard, Policy::GearLadder;
using Kind = GearLadder::Kind;

// Scales multiply a dot's own size, so kPearl divides the wanted radius of 0.1 by the dot's
// unscaled radius; kArc, kArm and kBar are board lengths as they stand.
constexpr float kGear = 0.45f, kDot = 0.1f, kPearl = 0.1f / DotGameManager::kDotRadius;  // scales
constexpr float kArc = 0.2f, kArm = 0.18f, kBar = 0.24f;                                 // widths of pieces
constexpr int kBarReach = 10;         // pieces of a bar on each side of its first round
constexpr double kSeamDegrees = 0.2;  // the last bit of an arc, so that its end is square to the circle
constexpr float kUnder = 0.008f;      // on the flat board a piece reaches so far below the next: no gap between them
constexpr float kSwitch = 0.45f, kStar = 0.44f;  // diameters
constexpr int kGearOrder = 2;
constexpr int kPlainPicture = 64;  // box of the drawings

engine::Vec3 Polar(double radius, double degrees) {
  const double a = degrees * engine::kPi / 180;
  return {static_cast<float>(radius * std::cos(a)), static_cast<float>(radius * std::sin(a))};
}

// From the right to the top of a disc in the middle of its box.
engine::PicturePtr Quarter() {
  // The drawing's y runs downwards: from the centre (32, 32) to the right edge, then by an arc to
  // the top edge. It is drawn once and shared by all the quarters, which are told apart by
  // rotation.
  static const auto picture = engine::Picture::Drawing("M32 32L64 32A32 32 0 0 0 32 0Z", kPlainPicture, 0, true);
  return picture;
}

// The end of a side, up to the line from its corner to the part's middle, which lies to the left. The corner is in the
// middle of the drawing's box.
constexpr float kCornerBox = 2.5f;  // thicknesses of a side
// Drawn once for each number of sides and kept; a null entry means not drawn yet. Points are given
// from the corner in units of half a side's thickness, 64 / 2.5 / 2 = 12.8 in the drawing. At the
// size kCornerBox * kArm = 0.45 that becomes 0.09, half of kArm, so the end fits the side it
// covers.
engine::PicturePtr Corner_End(int sides) {
  static std::map<int, engine::PicturePtr> pictures;
  engine::PicturePtr& picture = pictures[sides];
  if (picture) return picture;
  const double half = kPlainPicture / kCornerBox / 2;
  const double turn = engine::kPi / 2 - engine::kPi / sides;  // half the corner's angle
  // (x, y) points square to the side and (-y, x) runs along it, away from the corner. The side's
  // inner edge meets the line to the middle at -1 / x, after y / x along the side; 0.2 more makes
  // the end overlap the straight part. For a square, x = y = 0.71, so the length is 1.2 and the
  // meeting point -1.41.
  const double x = std::sin(turn), y = std::cos(turn), length = y / x + 0.2;
  const auto point = [half](double right, double down) {
    return std::to_string(kPlainPicture / 2 + half * right) + " " + std::to_string(kPlainPicture / 2 + half * down);
  };
  const std::string radius = std::to_string(half);
  return picture = engine::Picture::Drawing("M" + point(-1 / x, 0) + "L" + point(1, 0) + "A" + radius + " " + radius +
                                                " 0 0 1 " + point(x, y) + "L" + point(x - length * y, y + length * x) +
                                                "L" + point(-x - length * y, -y + length * x) + "Z",
                                            kPlainPicture, 0, true);
}

float Under() { return QVIsoView::Active ? 0 : kUnder; }

engine::PicturePtr Star() {
  static const auto picture = [] {
    std::string path;
    for (int i = 0; i < 10; ++i) {
      // Ten points, 36 degrees apart, go by turns to the outer and the inner radius, beginning
      // with a tip at 90 degrees, the top. The y is subtracted below because the drawing counts
      // downwards: the first tip is at (32, 1.6).
      const engine::Vec3 at = Polar(i % 2 ? 0.42 : 0.95, 36 * i + 90) * (kPlainPicture / 2);
      path +=
          (i ? "L" : "M") + std::to_string(kPlainPicture / 2 + at.x) + " " + std::to_string(kPlainPicture / 2 - at.y);
    }
    return engine::Picture::Drawing(path + "Z", kPlainPicture, 0, true);
  }();
  return picture;
}

}  // namespace

// The board and the flight are both made from the level, so it is looked up first. totalDots
// counts the hops still to be made; Retry sets it anew from the obstacles already booked.
void GearMechanic::Prepare(int source) {
  gear_level = &GearLadder::For(source);
  gear_board.emplace(*gear_level);
  gear_flight = Policy::GearFlight::Begin(*gear_level);
  game.totalDots = gear_level->Hops();
  game.radius = GearBoard::kOrbit;
  game.currentSpeed = 0;
  game.moveInTime = 0.1f;
  if (!gear_level->Card.empty())
    game.hud->Set_Instruction_Card(gear_level->Card, gear_level->CardIsMilestone ? 4 : 0, gear_level->CardIsMilestone);
}

void GearMechanic::Build(bool /*retrying*/) {
  engine::Guard("DotGameManager.Create_Gear_Level", [&] {
    game.Start_Rings();
    engine::Object& hub = game.dot_rotation_manager->object();
    // World() adds this origin, so it must be set before anything is placed, the hub in the next
    // line included.
    gear_origin = {game.camera_obj->object().position().x, 0, hub.position().z};
    hub.set_position(World({0, gear_board->Y(gear_board->Last())}));
    // The builders write into gear_parts by part number, so it gets its full size before the loop.
    gear_parts.resize(static_cast<std::size_t>(gear_board->Count()));
    for (int p = 0; p < gear_board->Count(); ++p) gear_board->IsGear(p) ? Build_Gear(p) : Build_Obstacle(p);
    // The top gear is the scene's ring, so its spoke dots join the ring's records. The records
    // must stay in the order of the spokes: Place writes the angle of spoke k into
    // gear_top_infos[k].
    for (const Dot& dot : gear_parts.back().gear_items) {
      game.dot_rotation_manager->Add_Sprite_To_Rotation(dot, false);
      gear_top_infos.push_back(game.dot_rotation_manager->Get_Dot_Info(dot));
    }
    gear_contact = Make_Untouchable_Dot(game, "Dot_Contact", {}, kPearl);
    gear_contact->find<engine::Sprite>()->set_enabled(false);
    gear_dot = Make_Untouchable_Dot(game, "Dot_Player", {}, kDot);
    gear_dot_stick = game.dot_line_manager->Make_Line("Gear_Stick_Player");
    Gear_Show_Medal();
    // Spoke dots and the player's dot were made without a place of their own; this puts them where
    // the clock says and paints everything. It has to come before Gear_Camera, which aims from the
    // player's dot.
    Gear_Track();
    const float least = Gear_Least_Size();
    game.Widen_View(least);
    // The player's zoom may widen the view but not cut off the pieces: a home size of 10 at zoom
    // 0.8 gives 8, and if 9 is needed, it stays 9. Gear_Camera reads this size to work out how far
    // to look ahead, so it is called afterwards.
    game.camera_home_size = game.camera_obj->size = std::max(game.Players_Zoom() * game.camera_home_size, least);
    Gear_Camera(true);
    game.Start_Pulses();
  });
}

// Dot k and stick k of a gear belong together; Gear_Draw_Sticks pairs them by index and draws each
// stick from its dot to gear_body. The top gear makes no body, as the ring's hub serves for it.
void GearMechanic::Build_Gear(int p) {
  PartView& view = gear_parts[static_cast<std::size_t>(p)];
  const std::string number = std::to_string(p + 1);
  if (p == gear_board->Last()) {
    view.gear_body = game.dot_rotation_manager->object();
  } else {
    view.gear_body = Make_Untouchable_Dot(game, "Gear_" + number, World({0, gear_board->Y(p)}), kGear);
    view.gear_body->find<engine::Sprite>()->sorting_order = kGearOrder;
  }
  for (int k = 0; k < gear_board->Parts()[p].Spokes; ++k) {
    view.gear_items.emplace_back(Make_Untouchable_Dot(game, "Dot_Spoke", {}, kDot));
    view.gear_sticks.emplace_back(
        game.dot_line_manager->Make_Line("Gear_Stick_" + number + "_" + std::to_string(k + 1)));
  }
}

void GearMechanic::Build_Obstacle(int p) {
  const Part& part = gear_board->Parts()[p];
  // Indexed by the value of Kind, so the names must keep the order of that enum.
  constexpr const char* kNames[] = {"Gear", "Ring", "Switch", "Cross", "Square", "Triangle", "Bar", "Star"};
  engine::Object& root = engine::Object::Make(
      "Gear_Part_" + std::to_string(p + 1) + "_" + kNames[static_cast<int>(part.Kind)], game.dot_parent.ref());
  // The pieces hang from this root in its own coordinates. Place can then turn or slide the whole
  // obstacle by moving the root alone.
  root.set_position(World({part.X, part.Y}));
  gear_parts[static_cast<std::size_t>(p)].gear_root = root;
  const int pieces = static_cast<int>(part.Marks.size());
  switch (part.Kind) {
    case Kind::Gear:
      break;
    case Kind::Ring:
      part.Dotted ? Build_Pearls(p) : Build_Ring(p);
      break;
    case Kind::Switch:
      for (int q = 0; q < 4; ++q)
        Make_Spot(p, "Gear_Switch_Quarter", Quarter(), kSwitch, q)
            .object()
            .set_rotation(engine::Quat::AboutZ(90 * static_cast<float>(q)));
      break;
    case Kind::Cross:
      Build_Cross(p);
      break;
    case Kind::Square:
    case Kind::Triangle: {
      const auto side = [&](int i, float share) {
        const double from = part.Phase + gear_board->PieceStart(p, i);
        const engine::Vec3 corner = Polar(part.Radius, from),
                           next = Polar(part.Radius, from + gear_board->PieceSpan(p, i));
        Make_Piece(p, kArm, true, part.Marks[i], {corner, Mix(corner, next, share)});
      };
      for (int i = 0; i < pieces; ++i) side(i, 1);
      if (QVIsoView::Active) break;
      side(0, 0.5f);  // each begins over the end of the one before it: the first as well
      for (int i = 0; i < pieces; ++i) {
        const double corner = part.Phase + gear_board->PieceStart(p, i);
        engine::Object& end =
            Make_Spot(p, "Gear_Corner", Corner_End(pieces), kCornerBox * kArm, part.Marks[(i + pieces - 1) % pieces])
                .object();
        end.set_position(Polar(part.Radius, corner));
        end.set_angle(static_cast<float>(corner));
      }
      break;
    }
    case Kind::Bar:
      // Place slides the bar to the right by anything from zero to just under one round, which
      // would bare its left end. One more round on that side covers this: with 4 pieces, j runs
      // from -14 to 10.
      for (int j = -kBarReach - pieces; j <= kBarReach; ++j) {
        const auto from = static_cast<float>(gear_board->BarOffset(p, j));
        Make_Piece(p, kBar, false, gear_board->BarMark(p, j),
                   {{from, 0}, {from + static_cast<float>(gear_board->BarLength(p, j)) + Under(), 0}});
      }
      break;
    case Kind::Star:
      Make_Spot(p, "Gear_Star", Star(), kStar, -1);
      break;
  }
}

// Each piece is a chain of chords of at most 4 degrees, and at least four of them: a span of 90
// gives 23. The short seams at both ends make the line finish almost along the circle.
void GearMechanic::Build_Ring(int p) {
  const Part& part = gear_board->Parts()[p];
  for (int i = 0; i < static_cast<int>(part.Marks.size()); ++i) {
    const double from = part.Phase + gear_board->PieceStart(p, i), span = gear_board->PieceSpan(p, i);
    const int segments = std::max(4, static_cast<int>(std::ceil(span / 4)));
    // At most half a segment, so that the seam points of a very short piece still come in order
    // along the arc.
    const double seam = std::min(kSeamDegrees, span / (2 * segments));
    std::vector<engine::Vec3> points{Polar(part.Radius, from), Polar(part.Radius, from + seam)};
    for (int j = 1; j < segments; ++j) points.push_back(Polar(part.Radius, from + span * j / segments));
    points.push_back(Polar(part.Radius, from + span - seam));
    // Under() is a length; divided by the radius it is an angle in radians, and by kDegrees one in
    // degrees. At radius 1, 0.008 adds about 0.46 degrees.
    points.push_back(Polar(part.Radius, from + span + Under() / part.Radius / engine::kDegrees));
    Make_Piece(p, kArc, false, part.Marks[i], std::move(points));
  }
}

// On the flat board the last arm would lie over the others: there each has a tip that ends in the middle.
void GearMechanic::Build_Cross(int p) {
  const Part& part = gear_board->Parts()[p];
  const int arms = static_cast<int>(part.Marks.size());
  const auto add = [&](int i, double length) -> engine::Line& {
    return Make_Piece(p, kArm, true, part.Marks[i], {{}, Polar(length, part.Phase + gear_board->PieceStart(p, i))});
  };
  for (int i = 0; i < arms; ++i) add(i, GearBoard::kArm);
  if (QVIsoView::Active) return;
  for (int i = 0; i < arms; ++i) {
    // The tip grows from nothing to full width at half its length, where its edges stand 180 /
    // arms degrees off its axis, so neighbouring tips meet without overlapping. With 4 arms the
    // length is 0.18: at 0.09 from the middle it is 0.09 wide to each side, which makes 45
    // degrees.
    engine::Line& tip = add(i, kArm / std::tan(engine::kPi / static_cast<float>(arms)));
    tip.round_ends = false;
    tip.points.insert(tip.points.begin() + 1, tip.points.back() * 0.5f);
    tip.widths = {0, tip.end_width, tip.end_width};
  }
}

void GearMechanic::Build_Pearls(int p) {
  const Part& part = gear_board->Parts()[p];
  PartView& view = gear_parts[static_cast<std::size_t>(p)];
  for (int i = 0; i < static_cast<int>(part.Marks.size()); ++i) {
    const double from = part.Phase + gear_board->PieceStart(p, i), span = gear_board->PieceSpan(p, i);
    const int pearls = gear_board->Pearls(p, i);
    for (int k = 0; k < pearls; ++k) {
      engine::Object& pearl = Make_Untouchable_Dot(game, "Dot_Ring_Spot", {}, kPearl);
      pearl.set_parent(view.gear_root);
      // Half a step in from each end, so no pearl lies on a border between colours: 3 pearls on 90
      // degrees sit at 15, 45 and 75.
      pearl.set_position(Polar(part.Radius, from + span * (k + 0.5) / pearls));
      view.gear_spots.push_back(pearl.find<engine::Sprite>());
      view.gear_spot_marks.push_back(part.Marks[i]);
    }
  }
}

// Needs the part's gear_root. The line and its mark are added together, since Paint finds the
// colour of line i in gear_line_marks[i]; no colour is set here. The caller may still reshape the
// returned line, as Build_Cross does for its tips.
engine::Line& GearMechanic::Make_Piece(int p, float width, bool round_ends, int mark,
                                       std::vector<engine::Vec3> points) {
  PartView& view = gear_parts[static_cast<std::size_t>(p)];
  engine::Line& line = Make_Board_Line("Gear_Piece", *view.gear_root, width, 0);
  line.world_space = false;
  line.round_ends = round_ends;
  line.points = std::move(points);
  view.gear_lines.emplace_back(line);
  view.gear_line_marks.push_back(mark);
  return line;
}

// The counterpart of Make_Piece for drawings: sprite and mark likewise share an index. A mark
// below zero is painted in the colour of the sticks, as for the star.
engine::Sprite& GearMechanic::Make_Spot(int p, std::string_view name, engine::PicturePtr picture, float size,
                                        int mark) {
  PartView& view = gear_parts[static_cast<std::size_t>(p)];
  auto& sprite = engine::Object::Make(name, view.gear_root).add<engine::Sprite>();
  sprite.picture = std::move(picture);
  sprite.size = {size, size};
  view.gear_spots.emplace_back(sprite);
  view.gear_spot_marks.push_back(mark);
  return sprite;
}

}  // namespace QV
