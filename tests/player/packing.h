#pragma once
#include <cstdint>
#include <optional>
#include <vector>

namespace player {

// One ring as a player sees it who thinks ahead. Angles in degrees; those of bodies turn with the ring.
struct Shot {
  std::uint64_t id = 0;
  double entry = 270;             // where it meets the ring, as seen on the screen
  double radius = 0, landed = 0;  // on its way, and once it sits there
};
using Volley = std::vector<Shot>;  // the dots of one tap land together
struct Body {
  double at = 0, radius = 0;
};
struct Span {
  double from = 0, to = 0;
};

struct Room {
  double ring = 2;     // radius
  double stretch = 1;  // of the distance that dots must keep: those that have just passed were nearer
  std::vector<Body> bodies;
  std::vector<Volley> volleys;  // in the order in which they are fired
  std::optional<Span> reach;    // turns of the ring that ever come by; none: all
};

// Where a volley should land: how far the ring has turned by then, and between which turns the others still find room.
struct Place {
  double turn = 0;
  Span band;
};
struct Plan {
  double spare = 0;           // degrees by which every shot may miss its place
  std::vector<Place> places;  // one for each volley; fewer when there is no room for all
};

Plan FindRoom(const Room& room);
double TouchDegrees(double radius_a, double radius_b, double ring);

}  // namespace player
