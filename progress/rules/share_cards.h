#pragma once
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "base/dates.h"

namespace QV::Policy {

struct SharingCore;

// A share card is a picture of one moment of the player's progress.
struct ShareCards {
  struct Moment {
    std::string Kind = "progress";  // "level", "medal", "streak", "anniversary", "close" or "progress"
    int Level = 0;                  // beaten, missed or current; for a medal its boundary
    int Tries = 0;
    int Days = 0;     // calendar days over which the level was tried
    int Medal = -1;   // place on the medal ladder
    int Streak = 0;   // days of a streak, years of an anniversary
    int Left = 0;     // dots left when a near miss failed
    int Minutes = 0;  // from the first attempt to the pass, 0 when not measured
    bool operator==(const Moment&) const = default;
  };

  static Moment ForPass(int level_passed, int tries, int days, int minutes);
  static Moment ForMedal(int current_level);
  static Moment ForProgress(int current_level);
  static Moment ForStreak(int days);
  static Moment ForAnniversary(int years, int medal_arc, int current_level);
  static Moment ForNearMiss(int level, int tries, int left);

  // Which moments are worth a card, and which one a share sends.
  static bool Notable(const SharingCore* core, int level_passed, int tries);
  static bool NearMiss(const SharingCore* core, int left);
  static bool FirstWallInviteDue(const SharingCore* core, int level_passed, bool invited_before);
  static bool ClaimsJustEarned(const Moment& moment, bool fresh, const std::optional<Moment>& latest);
  static Moment WhatShareSends(bool fresh, const std::optional<Moment>& latest, const std::optional<Moment>& near_miss,
                               int current_level, int fails_on_level);
  static int MinutesBetween(DateTime first_attempt, DateTime now);
  static int DaysOn(DateTime first_attempt, DateTime now);
  static std::string Encode(const Moment& moment);  // "level|40|23|3|-1|0|0|95"
  static std::optional<Moment> TryDecode(std::string_view text);

  // The board as the player left it. Lengths are shares of the board's radius; angles are degrees counter-clockwise
  // from the right.
  static constexpr float DefaultDisc = 0.3375f;
  static constexpr int MaxPins = 96;

  struct Pin {
    float Angle = 0;
    float Reach = 0;  // from the centre to the dot
    float Size = 0;   // the dot's radius
    std::string Label{};
    bool Spoke = false;  // a stick joins the centre to the dot
    bool Dot = false;
    bool Hit = false;    // took part in the contact that failed the level
    bool Block = false;  // a blocking piece
    float SpikeAngle = 0;
    float SpikeReach = 0;
    float Width = 0;  // above 0: the pin is a spike

    bool IsSpike() const { return Width > 0; }
    bool operator==(const Pin&) const = default;
  };

  struct Board {
    int Level = 0;
    int Tries = 0;
    int Left = 0;
    float Disc = DefaultDisc;
    std::vector<Pin> Pins{};

    int HitCount() const;
    bool operator==(const Board&) const = default;
  };

  struct PoseDot {
    float Angle = 0;
    float Size = 0;
    std::string Label{};
    bool Dot = true;
  };

  static Board DiscOnly(int level);
  // The dots of a passed level, spread evenly without turning them as a whole. None for no dots, or too many.
  static std::optional<Board> PassPose(int level, int tries, std::span<const PoseDot> dots);
  static std::optional<Board> Ring(int level, int tries, int dots);  // evenly spread
  static std::string EncodeBoard(const std::optional<Board>& board);
  static std::optional<Board> DecodeBoard(std::string_view text);
  static bool LabelOk(std::string_view label);
  static int Milli(float value);
  static float Normalise(float degrees);

  // Words and numbers of a card.
  static constexpr int HatDays[] = {1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 14, 21, 30};  // each has a picture

  static std::string Headline(const Moment& moment);
  static std::string Subline(const Moment& moment);
  static std::string TriesLine(int tries, int days, int minutes);
  static std::string TimeTaken(int minutes);
  static std::string BigNumber(const Moment& moment);
  static std::string_view MedalName(int arc);
  static std::string EmphasiseNumbers(std::string_view line, std::string_view open, std::string_view close);
  static int HatIndexFor(int days);
  static std::string_view PathFor(std::string_view kind);
  static std::string DateLine(DateTime day);
  static bool IsAscii(std::string_view s);

  // Where the tilted preview of a card stands above the share sheet, from the canvas centre, upwards positive.
  struct Placement {
    float Scale = 0;
    float CentreY = 0;
  };
  static Placement PreviewPlacement(float canvas_height, float safe_top, float sheet_cover, float card_width,
                                    float card_height);
  static float PreviewBoxHeight(float card_width, float card_height);
};

// The second design of the cards, which part of the players see.
struct ShareCardV2 {
  enum class Look { Pass, Collision, Board, Art };

  static bool InV2Arm(const SharingCore* core, std::string_view install_id);
  static std::string_view ArmFor(const SharingCore* core, std::string_view install_id);  // "v2" or "control"
  static bool Draws_V2(const SharingCore* core, std::string_view install_id,
                       int force);  // force 1: this one, 2: the first
  static Look LookFor(const ShareCards::Moment& moment);
  static std::string_view DiscWord(const ShareCards::Moment& moment);
  static std::string Statement(const ShareCards::Moment& moment);
  static std::string Detail(const ShareCards::Moment& moment);
  static std::string ArtNumber(const ShareCards::Moment& moment);
};

// The message bubble of the share view.
struct ShareCard {
  static std::string PreviewFor(std::string_view composed);
  static std::string AsciiFold(std::string_view s);
  static float BubbleHeightFor(float text_height, float one_line_height);
};

}  // namespace QV::Policy
