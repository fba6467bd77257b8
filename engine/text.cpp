/*
 * Turns tagged text into placed glyphs. Pieces resolves the tags into one styled piece per
 * character, Break groups these into rows, and Setting places the rows as glyphs. Pieces and Break
 * each hand out a static vector that their next call overwrites, so a result must be used before
 * anything else is measured. The getters lay the text out on demand, and the result is kept until
 * something it depends on changes.
 */
#include "engine/text.h"

#include <charconv>
#include <span>

#include "engine/font.h"
#include "engine/interface.h"

namespace engine {
namespace {

constexpr float kBoardPixels = 278;  // on the screen for a unit of the board, where no canvas tells
// The search for '>' stops here, so a lone '<' in long text costs little and is shown as a
// character.
constexpr std::size_t kLongestTag = 64;
constexpr std::uint32_t kNewLine = '\n', kSpace = ' ';

// One character with all that tags and style say about it. Lengths are in sizes.
struct Piece {
  std::uint32_t character = 0;
  float scale = 1, spacing = 0, tab = -1;  // tab: share of the width to jump to
  int weight = 600;
  Align align = Align::Centre;
  Colour colour;
};

// Holds the pieces from first up to, but not including, end. Width and height are in sizes and
// must be multiplied by em for object units.
struct Row {
  std::size_t first = 0, end = 0;
  float width = 0, height = 0;
  Align align = Align::Centre;
};

// Decodes one UTF-8 character and removes it. The bytes C3 A9 give length 2, then 0xC3 & 0x1F = 3,
// and 3 << 6 | 0x29 = 0xE9. Bytes missing at the end count as 0. At least one byte goes from a
// text that isn't empty, which is what ends the loop in Pieces.
std::uint32_t TakeCharacter(std::string_view& text) {
  const auto byte = [&](std::size_t i) { return i < text.size() ? static_cast<std::uint8_t>(text[i]) : 0u; };
  const std::uint32_t first = byte(0);
  const std::size_t length = first < 0xC0 ? 1 : first < 0xE0 ? 2 : first < 0xF0 ? 3 : 4;
  std::uint32_t character = length == 1 ? first : first & (0xFFu >> (length + 1));
  for (std::size_t i = 1; i < length; ++i) character = character << 6 | (byte(i) & 0x3F);
  text.remove_prefix(std::min(length, text.size()));
  return character == '\'' ? 0x2019 : character;  // apostrophes are curled
}

// Reads the number in front and ignores what follows, so "80%" gives 80. Without a number in front
// the answer is 0.
float Number(std::string_view text) {
  float value = 0;
  std::from_chars(text.data(), text.data() + text.size(), value);
  return value;
}
std::uint32_t Hex(std::string_view text) {
  std::uint32_t value = 0;
  if (text.starts_with('#')) text.remove_prefix(1);
  std::from_chars(text.data(), text.data() + text.size(), value, 16);
  return value;
}

// What tags have set; closing one brings back what was before it.
class Tags {
 public:
  Tags(const TextStyle& style, Colour colour, float size) : size_(size), own_(colour) {
    now_.spacing = style.spacing / 100;
    now_.weight = style.weight;
    now_.align = style.align;
    now_.colour = colour;
  }
  // Takes a tag from the front of the text; false when there is none.
  bool Take(std::string_view& text) {
    // npos stands both for no '<' in front and for no '>' near enough.
    const std::size_t end = text.starts_with('<') ? text.substr(0, kLongestTag).find('>') : text.npos;
    if (end == text.npos) return false;
    std::string_view tag = text.substr(1, end - 1);
    const bool closes = tag.starts_with('/');
    if (closes) tag.remove_prefix(1);
    const std::size_t equals = tag.find('=');
    const std::string_view name = tag.substr(0, equals), value = equals == tag.npos ? "" : tag.substr(equals + 1);
    // Copied before Open changes now_, so that Close can bring the old values back.
    const Piece before = now_;
    // An unknown name leaves the text untouched, and its '<' is then read as an ordinary
    // character.
    if (!(closes ? Close(name) : Open(name, value))) return false;
    if (!closes) opened_.push_back({std::string(name), before});
    text.remove_prefix(end + 1);
    return true;
  }
  Piece Next(std::uint32_t character) {
    Piece piece = now_;
    piece.character = character;
    // A jump holds for one piece only; the characters after it follow on from there.
    now_.tab = -1;
    return piece;
  }

 private:
  // Percentages refer to the text's own size, not to an enclosing tag: 80% is a scale of 0.8 at
  // any depth. A plain size is divided by the text's size, so <size=60> in a text of 44 gives
  // about 1.36 and stays 60 when auto size tries other sizes. For cspace, "5" and "0.05em" mean
  // the same.
  bool Open(std::string_view name, std::string_view value) {
    if (name == "size")
      now_.scale = value.ends_with('%') ? Number(value) / 100 : Number(value) / size_;
    else if (name == "color")
      Paint(value);
    else if (name == "alpha")
      now_.colour.a = own_.a * static_cast<float>(Hex(value) & 255) / 255;
    else if (name == "align")
      now_.align = value == "left" ? Align::Left : value == "right" ? Align::Right : Align::Centre;
    else if (name == "cspace")
      now_.spacing = value.ends_with("em") ? Number(value) : Number(value) / 100;
    else if (name == "pos")
      now_.tab = Number(value) / 100;
    else if (name == "b")
      now_.weight = std::max(now_.weight + 200, 700);
    else
      return false;
    return true;
  }
  void Paint(std::string_view value) {
    const std::uint32_t hex = Hex(value);
    // "#RRGGBB" has 7 characters, so a longer value carries alpha in its last two digits:
    // "#FF000080" is red at 128/255 of the text's own alpha. Without them the text's own alpha
    // returns, even inside an alpha tag.
    const bool with_alpha = value.size() > 7;
    now_.colour =
        Colour::Hex(with_alpha ? hex >> 8 : hex, own_.a * (with_alpha ? static_cast<float>(hex & 255) / 255 : 1));
  }
  // Looks from the latest tag back and restores only what that name governs, so tags may overlap:
  // in <size=60><b>x</size>y</b> the y is still bold. Colour and alpha share one value, so closing
  // either brings back both.
  bool Close(std::string_view name) {
    for (std::size_t i = opened_.size(); i-- > 0;) {
      if (opened_[i].first != name) continue;
      const Piece& was = opened_[i].second;
      if (name == "size") now_.scale = was.scale;
      if (name == "color" || name == "alpha") now_.colour = was.colour;
      if (name == "align") now_.align = was.align;
      if (name == "cspace") now_.spacing = was.spacing;
      if (name == "b") now_.weight = was.weight;
      opened_.erase(opened_.begin() + static_cast<std::ptrdiff_t>(i));
      return true;
    }
    // A closing tag with nothing to close still vanishes from the text if its name is known.
    return name == "size" || name == "color" || name == "alpha" || name == "align" || name == "cspace" ||
           name == "pos" || name == "b";
  }
  float size_;
  Colour own_;
  Piece now_;
  std::vector<std::pair<std::string, Piece>> opened_;
};

// The size matters even for measuring, since plain size tags are turned into scales relative to
// it. The result holds until the next call.
std::vector<Piece>& Pieces(std::string_view text, const TextStyle& style, Colour colour, float size) {
  static std::vector<Piece> pieces;
  pieces.clear();
  Tags tags(style, colour, size);
  while (!text.empty())
    if (!tags.Take(text)) pieces.push_back(tags.Next(TakeCharacter(text)));
  return pieces;
}

float Advance(const Piece& piece, const TextStyle& style) {
  Font& font = Font::Of(piece.weight);
  const bool digit = piece.character >= '0' && piece.character <= '9';
  return (digit && style.same_width_digits ? font.digit_width() : font.Get(piece.character).advance) * piece.scale;
}

// Between a piece and the one before it in its row.
float Gap(std::span<const Piece> pieces, std::size_t i, std::size_t first) {
  // The first piece of a row and one that jumps have no neighbour to keep a distance from.
  if (i == first || pieces[i].tab >= 0) return 0;
  const Piece &piece = pieces[i], &before = pieces[i - 1];
  // Kerning pairs belong to one weight's font, so none applies where the weight changes.
  const float kern = before.weight == piece.weight ? Font::Of(piece.weight).Kern(before.character, piece.character) : 0;
  return kern * piece.scale + before.spacing * before.scale;
}

// Breaks the pieces into rows no wider than `room` sizes (0: open).
std::vector<Row>& Break(std::span<const Piece> pieces, const TextStyle& style, float room, bool& split_a_word) {
  // Even an empty text makes one row, and a new line at the very end adds an empty one. The rows
  // hold until the next call.
  static std::vector<Row> rows;
  rows.clear();
  split_a_word = false;
  std::size_t first = 0;
  do {
    Row row{first, first, 0, 0, first < pieces.size() ? pieces[first].align : style.align};
    float pen = 0, width_at_space = 0;
    std::size_t space = 0, i = first;
    bool full = false;
    for (; i < pieces.size() && pieces[i].character != kNewLine; ++i) {
      const Piece& piece = pieces[i];
      // The width is noted before the space is added, so a row broken here ends with its last
      // word. A space at the start of a row is no place to break.
      if (piece.character == kSpace && i > first) space = i, width_at_space = pen;
      // With an open width, room is 0 and the jump leads to the row's start.
      if (piece.tab >= 0) pen = piece.tab * room;
      pen += Gap(pieces, i, first) + Advance(piece, style);
      // The slight tolerance keeps rounding from breaking a row that just fits. Spaces may hang
      // over the edge, and i > first leaves at least one piece in each row, without which the loop
      // would not end.
      if (style.wraps && room > 0 && pen > room * 1.0001f && piece.character != kSpace && i > first) {
        full = true;
        break;
      }
    }
    row.end = i;
    row.width = pen;
    std::size_t next = i + 1;
    // With advances of 1, no gaps and room for 4, "ab cd" overflows at d. The row then ends at the
    // space with a width of 2, and the next one starts at c.
    if (full && space > first) {
      row.end = space, row.width = width_at_space, next = space + 1;
    } else if (full) {
      split_a_word = true;
      next = i;
      // The piece that overflowed is already in pen but opens the next row, so its share is taken
      // off again.
      row.width = pen - Advance(pieces[i], style) - Gap(pieces, i, first);
    } else {
      while (row.end > first && pieces[row.end - 1].character == kSpace) row.width -= Advance(pieces[--row.end], style);
    }
    // An empty row takes its height from the piece it starts at, so a blank line inside <size=80%>
    // is 0.8 lines high.
    float scale = row.end > row.first ? 0 : first < pieces.size() ? pieces[first].scale : 1;
    for (std::size_t k = row.first; k < row.end; ++k) scale = std::max(scale, pieces[k].scale);
    row.height = scale * style.line_height;
    rows.push_back(row);
    if (!full && i == pieces.size()) break;
    first = next;
  } while (true);
  return rows;
}

Vec2 Measure(std::span<const Row> rows) {
  Vec2 size;
  for (const Row& row : rows) size = {std::max(size.x, row.width), size.y + row.height};
  return size;
}

// Room is in the units of size, and a side of 0 or less is open. A word split across rows counts
// as not fitting, so auto size shrinks the text until its words stay whole or the smallest size is
// reached.
bool Fits(std::string_view text, const TextStyle& style, float size, Vec2 room) {
  bool split = false;
  const Vec2 taken = Measure(Break(Pieces(text, style, {}, size), style, room.x / size, split)) * size;
  return !split && (room.x <= 0 || taken.x <= room.x * 1.0001f) && (room.y <= 0 || taken.y <= room.y * 1.0001f);
}

// Halves the span between a size that fits and one that doesn't. From 10 to 100 that takes 11
// rounds, each parsing and breaking the text again. The smallest size is answered even when it
// doesn't fit.
float FittingSize(std::string_view text, const TextStyle& style, Vec2 room) {
  if (!style.auto_size) return style.size;
  float low = style.min_size, high = std::max(style.max_size, low);
  if (Fits(text, style, high, room)) return high;
  while (high - low > 0.05f) {
    const float middle = (low + high) / 2;
    (Fits(text, style, middle, room) ? low : high) = middle;
  }
  return low;
}

// The upper edge of the whole text, with y growing upwards. In an area from -50 to 50, a text 60
// high in the middle starts at 30 and ends at -30.
float Top(const Box2& area, VerticalAlign align, float height) {
  if (align == VerticalAlign::Top) return area.y + area.height;
  return align == VerticalAlign::Bottom ? area.y + height : area.y + (area.height + height) / 2;
}

// Sets rows of pieces as glyphs, and measures what these cover.
struct Setting {
  std::span<const Piece> pieces;
  const TextStyle& style;
  float em, room;  // a size in object units; the width in sizes
  int level;       // of the glyphs' fineness
  std::vector<Glyph>& glyphs;
  // Inside out at first, so that the first glyph sets both corners.
  Vec2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};

  void Add(const Row& row, Vec2 start) {
    float pen = 0;
    for (std::size_t i = row.first; i < row.end; ++i) {
      const Piece& piece = pieces[i];
      const Font::Character& character = Font::Of(piece.weight).Get(piece.character);
      if (piece.tab >= 0) pen = piece.tab * room;
      pen += Gap(pieces, i, row.first);
      const float advance = Advance(piece, style);
      const float centring = (advance - character.advance * piece.scale) / 2;  // digits of one width
      // A space has no ink: it moves the pen but makes no glyph.
      if (character.ink.width > 0) AddGlyph(piece, character.ink, start + Vec2{(pen + centring) * em, 0});
      pen += advance;
    }
  }
  void AddGlyph(const Piece& piece, const Box2& ink, Vec2 at) {
    const auto& [quad, place] = Atlas::Get().Character(piece.weight, piece.character, level);
    const float scale = piece.scale * em, u = static_cast<float>(place.x), v = static_cast<float>(place.y);
    const Vec2 corner = at + Vec2{quad.x, quad.y} * scale;
    glyphs.push_back({piece.character,
                      corner,
                      corner + Vec2{quad.width, quad.height} * scale,
                      {u, v},
                      {u + static_cast<float>(place.width), v + static_cast<float>(place.height)},
                      piece.colour,
                      0});
    // The bounds grow by the ink and not by the quad drawn from the atlas, so that ink() tells
    // what is covered.
    const Vec2 from = at + Vec2{ink.x, ink.y} * scale, to = from + Vec2{ink.width, ink.height} * scale;
    low = {std::min(low.x, from.x), std::min(low.y, from.y)};
    high = {std::max(high.x, to.x), std::max(high.y, to.y)};
  }
  Box2 ink() const { return glyphs.empty() ? Box2{} : Box2{low.x, low.y, high.x - low.x, high.y - low.y}; }
};

// Made at first use, so that statics in other files may register before this file's own are set
// up.
std::vector<std::pair<int, std::function<void(Text&)>>>& Notices() {
  static std::vector<std::pair<int, std::function<void(Text&)>>> notices;
  return notices;
}

}  // namespace

// The new text is in place before the notices run. Setting an equal text ends at once, so a notice
// may do that without calling itself forever.
void Text::set_text(std::string_view text) {
  if (text_ == text) return;
  text_ = text;
  const auto notices = Notices();  // a notice may stop itself
  for (const auto& [id, notice] : notices) notice(*this);
}

// Ids start at 1 and aren't given out again after a stop.
int Text::OnChanged(std::function<void(Text&)> notice) {
  static int last = 0;
  Notices().emplace_back(++last, std::move(notice));
  return last;
}

void Text::StopOnChanged(int id) {
  std::erase_if(Notices(), [id](const auto& notice) { return notice.first == id; });
}

// Under auto size this measures at the largest size. Wrapping is off, but new lines still break,
// and the widest row counts.
float Text::PreferredWidth(std::string_view text) const {
  bool split = false;
  TextStyle open = style;
  open.wraps = false;
  const float size = style.auto_size ? style.max_size : style.size;
  return Measure(Break(Pieces(text, open, colour, size), open, 0, split)).x * size * unit;
}

// Width is in object units and is turned into sizes for Break. At 0 the text doesn't wrap.
float Text::PreferredHeight(std::string_view text, float width) const {
  bool split = false;
  const float size = style.auto_size ? style.max_size : style.size;
  return Measure(Break(Pieces(text, style, colour, size), style, width / unit / size, split)).y * size * unit;
}

Box2 Text::Area() const {
  // Searching for the Rect at every layout check would be wasteful, so it is looked for again only
  // when the number of components differs.
  if (const std::size_t components = object().components().size(); components != components_) {
    components_ = components;
    rect_ = object().find<Rect>();
  }
  return rect_ ? rect_->local() : Box2{-box.x / 2, -box.y / 2, box.x, box.y};
}

void Text::Layout() const {
  const Box2 area = Area();
  // On the board a size of 44 at a unit of 0.0425 and world scale 1 counts as 44 * 0.0425 * 278,
  // about 520 pixels. A change of scale can therefore ask for another level and a new layout.
  const float shown = unit == 1 ? 1 : kBoardPixels * std::fabs(object().world_scale().x);
  const int level = Atlas::Level((style.auto_size ? style.max_size : style.size) * unit * shown);
  // Whatever LayAnew comes to depend on must be compared here and stored below, or old glyphs
  // stay.
  if (laid_.level == level && laid_.text == text_ && laid_.area == area && laid_.unit == unit &&
      laid_.colour == colour && laid_.style == style)
    return;
  laid_.text = text_;
  laid_.style = style;
  laid_.colour = colour;
  laid_.area = area;
  laid_.unit = unit;
  laid_.level = level;
  LayAnew();
}

void Text::LayAnew() const {
  const Box2& area = laid_.area;
  const Vec2 room{area.width / unit, area.height / unit};
  // The size must be found before Pieces and Break are called below, since the search overwrites
  // their shared vectors.
  const float size = FittingSize(text_, style, room), em = size * unit;
  bool split = false;
  const auto& pieces = Pieces(text_, style, colour, size);
  const auto& rows = Break(pieces, style, room.x / size, split);
  laid_.used_size = size;
  laid_.lines = static_cast<int>(rows.size());
  laid_.glyphs.clear();

  Setting setting{pieces, style, em, room.x / size, laid_.level, laid_.glyphs};
  float top = Top(area, style.vertical, Measure(rows).y * em);
  for (const Row& row : rows) {
    // Puts the capitals in the middle of the row; row.height / line_height is the row's scale.
    // Were capitals 0.7 high in a row of 1.4, the baseline would lie 1.05 below the top, with 0.35
    // free on either side.
    const float baseline = top - (row.height + Font::kCapitals * row.height / style.line_height) / 2 * em;
    // Negative when the row is wider than the area, as with an open width of 0: centred text then
    // reaches out equally on both sides.
    const float slack = area.width - row.width * em;
    const float left = area.x + (row.align == Align::Left ? 0 : row.align == Align::Right ? slack : slack / 2);
    setting.Add(row, {left, baseline});
    top -= row.height * em;
  }
  laid_.ink = setting.ink();
}

float Text::used_size() const {
  Layout();
  return laid_.used_size;
}
int Text::line_count() const {
  Layout();
  return laid_.lines;
}
Box2 Text::ink() const {
  Layout();
  return laid_.ink;
}
// The reference stays the same, but its contents are replaced by the next new layout.
const std::vector<Glyph>& Text::glyphs() const {
  Layout();
  return laid_.glyphs;
}

// Loaded at the first call and shared by all texts. An empty result is kept too and not tried
// again.
MaterialPtr Text::glyph_material() const {
  static const MaterialPtr glyphs = [] {
    const MaterialPtr made = Material::Load("Glyphs");
    if (made) made->writes_depth = false;
    return made;
  }();
  return glyphs;
}

}  // namespace engine
