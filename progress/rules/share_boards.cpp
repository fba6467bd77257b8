/*
 * Boards are built from the dots of a passed level and turned into compact text and back. PassPose
 * spreads the dots evenly while keeping their average turn, and Ring feeds it a regular circle.
 * EncodeBoard writes angles in tenths of a degree and lengths in thousandths, choosing "b1" for
 * plain pins or "b2" when there are spikes. DecodeBoard takes a text whole or not at all: one bad
 * pin refuses the board.
 */
#include <algorithm>
#include <cmath>
#include <numbers>

#include "base/numbers.h"
#include "progress/rules/share_cards.h"

namespace QV::Policy {
namespace {

using Pin = ShareCards::Pin;
using Board = ShareCards::Board;

constexpr float kPoseReach = 1.05f, kPoseSize = 0.075f;
constexpr double kRadians = std::numbers::pi / 180;

// A pin is a list of numbers with the label in fifth place; the last three exist only on boards with spikes.
constexpr std::size_t kLabelPlace = 4, kPlainPin = 5, kSpikePin = 8;
struct Range {
  int min, max;
};
// The places follow the order in which EncodePin writes: angle, reach, size, flags, label, then
// spike angle, spike reach and width. The label's range is not used, as DecodePin skips that
// place.
constexpr Range kRanges[kSpikePin] = {{0, 3599}, {0, 3000}, {1, 500}, {0, 15}, {0, 0}, {0, 3599}, {0, 3000}, {0, 5000}};
// The values are bits that are added into one number, so they are part of the stored format: a
// spoke with a dot is 3, and all four make 15.
enum Flags { kSpoke = 1, kDot = 2, kHit = 4, kBlock = 8 };

// Normalising first keeps the result at 3599 or below, the most that decoding accepts.
int Tenths(float degrees) { return RoundHalfEven(ShareCards::Normalise(degrees) * 10.f); }

std::string EncodePin(const Pin& pin, bool spikes) {
  // Block is dropped on a plain board, where decoding refuses flags of 8 or more.
  const int flags = pin.Spoke * kSpoke | pin.Dot * kDot | pin.Hit * kHit | (spikes && pin.Block) * kBlock;
  std::string text =
      Join(std::vector<int>{Tenths(pin.Angle), ShareCards::Milli(pin.Reach), ShareCards::Milli(pin.Size), flags}, ",") +
      "," + (ShareCards::LabelOk(pin.Label) ? pin.Label : "");
  if (!spikes) return text;
  // A pin without a spike still fills the three places, because decoding expects eight pieces from
  // every pin of such a board.
  if (!pin.IsSpike()) return text + ",0,0,0";
  return text + "," +
         Join(std::vector<int>{Tenths(pin.SpikeAngle), ShareCards::Milli(pin.SpikeReach), ShareCards::Milli(pin.Width)},
              ",");
}

std::optional<Pin> DecodePin(std::string_view text, bool spikes) {
  const auto pieces = Split(text, ',');
  if (pieces.size() != (spikes ? kSpikePin : kPlainPin) || !ShareCards::LabelOk(pieces[kLabelPlace])) return {};
  int n[kSpikePin] = {};
  for (std::size_t i = 0; i < pieces.size(); ++i) {
    if (i == kLabelPlace) continue;
    const auto number = ParseInt(pieces[i]);
    if (!number || *number < kRanges[i].min || *number > kRanges[i].max) return {};
    n[i] = *number;
  }
  const int flags = n[3];
  // A width needs a spike with some reach. On plain boards both are still 0 here.
  if ((!spikes && flags >= kBlock) || (n[7] > 0 && n[6] == 0)) return {};
  return Pin{.Angle = n[0] / 10.f,
             .Reach = n[1] / 1000.f,
             .Size = n[2] / 1000.f,
             .Label = pieces[kLabelPlace],
             .Spoke = (flags & kSpoke) != 0,
             .Dot = (flags & kDot) != 0,
             .Hit = (flags & kHit) != 0,
             .Block = (flags & kBlock) != 0,
             .SpikeAngle = n[5] / 10.f,
             .SpikeReach = n[6] / 1000.f,
             .Width = n[7] / 1000.f};
}

// How far the dots stand turned, on average, from an even spread that begins on the right.
float AverageTurn(const std::vector<ShareCards::PoseDot>& sorted, float step) {
  // The turns are added as directions, because plain numbers fail where the circle closes: 350 and
  // 10 degrees should average 0, not 180. Two dots at 90 and 270, with a step of 180, are both
  // turned by 90.
  double x = 0, y = 0;
  for (std::size_t i = 0; i < sorted.size(); ++i) {
    const double turn = (ShareCards::Normalise(sorted[i].Angle) - step * i) * kRadians;
    x += std::cos(turn);
    y += std::sin(turn);
  }
  return static_cast<float>(std::atan2(y, x) / kRadians);
}

}  // namespace

int Board::HitCount() const { return static_cast<int>(std::ranges::count(Pins, true, &Pin::Hit)); }

Board ShareCards::DiscOnly(int level) { return {.Level = level}; }

std::optional<Board> ShareCards::PassPose(int level, int tries, std::span<const PoseDot> dots) {
  if (dots.empty() || dots.size() > MaxPins) return {};
  std::vector<PoseDot> sorted(dots.begin(), dots.end());
  // The index of a dot decides its even place, so the dots must be in order of angle first. Dots
  // at the same angle keep their given order.
  std::ranges::stable_sort(sorted, {}, [](const PoseDot& dot) { return Normalise(dot.Angle); });

  const float step = 360.f / sorted.size(), turn = AverageTurn(sorted, step);
  Board board{.Level = level, .Tries = tries};
  for (std::size_t i = 0; i < sorted.size(); ++i) {
    const PoseDot& dot = sorted[i];
    board.Pins.push_back({.Angle = Normalise(turn + step * i),
                          .Reach = kPoseReach,
                          .Size = dot.Size > 0 ? std::clamp(dot.Size, 0.01f, 0.4f) : kPoseSize,
                          .Label = LabelOk(dot.Label) ? dot.Label : "",
                          .Spoke = true,
                          .Dot = dot.Dot});
  }
  return board;
}

std::optional<Board> ShareCards::Ring(int level, int tries, int dots) {
  std::vector<PoseDot> all;
  // The first dot stands at 90 degrees. With no dots or a negative count the list stays empty, and
  // PassPose gives no board.
  for (int i = 0; i < dots; ++i) all.push_back({.Angle = 90 + 360.f * i / dots});
  return PassPose(level, tries, all);
}

std::string ShareCards::EncodeBoard(const std::optional<Board>& board) {
  if (!board) return "";
  // A single spike puts all pins of the board into the long form.
  const bool spikes = std::ranges::any_of(board->Pins, &Pin::IsSpike);
  std::vector<std::string> pins;
  for (const Pin& pin : board->Pins) pins.push_back(EncodePin(pin, spikes));
  return (spikes ? "b2|" : "b1|") +
         Join(std::vector<int>{board->Level, board->Tries, board->Left, Milli(board->Disc)}, "|") + "|" +
         Join(pins, ";");
}

std::optional<Board> ShareCards::DecodeBoard(std::string_view text) {
  const auto fields = Split(text, '|');
  // The six fields are the tag, level, tries, left, disc and pins.
  if (fields.size() != 6 || (fields[0] != "b1" && fields[0] != "b2")) return {};
  const auto level = ParseInt(fields[1]), tries = ParseInt(fields[2]), left = ParseInt(fields[3]),
             disc = ParseInt(fields[4]);
  // Level and disc are held to a range; tries and left need only be numbers.
  if (!level || !tries || !left || !disc || *level < 1 || *disc < 1 || *disc > 900) return {};

  const auto pins = Split(fields[5], ';');
  if (pins.size() > MaxPins) return {};
  Board board{*level, *tries, *left, *disc / 1000.f, {}};
  for (const std::string& text_of_pin : pins) {
    const auto pin = DecodePin(text_of_pin, fields[0] == "b2");
    if (!pin) return {};
    board.Pins.push_back(*pin);
  }
  return board;
}

// An empty label passes. Allowing digits alone also keeps the separators of the text out of it.
bool ShareCards::LabelOk(std::string_view label) { return label.size() <= 4 && std::ranges::all_of(label, IsDigit); }

int ShareCards::Milli(float value) { return RoundHalfEven(value * 1000.f); }

float ShareCards::Normalise(float degrees) {
  // The remainder keeps the sign of its input, so -30 stays negative here and becomes 330 below.
  float angle = std::fmod(degrees, 360.f);
  if (angle < 0) angle += 360.f;
  return angle >= 359.95f ? 0 : angle;  // would be written as 360.0
}

}  // namespace QV::Policy
