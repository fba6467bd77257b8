/*
 * Finds characters in font files and answers their measures, their kerning and their outlines as
 * Contours. FreeType supplies glyphs in unscaled font units, which are divided by the face's em;
 * HarfBuzz supplies the distance between pairs. Fonts, faces, characters and pairs are each looked
 * up once and then kept. Fonts share their open faces, and a face holds one loaded glyph at a
 * time, so whoever needs an outline loads it first.
 */
#include "engine/font.h"

#include <ft2build.h>
#include <hb.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H
#include FT_TRUETYPE_TABLES_H

#include <map>
#include <memory>
#include <stdexcept>
#include <string>

#include "engine/field.h"

namespace engine {

struct Font::Face {
  FT_Face face = nullptr;
  float em = 1;
  hb_font_t* shaper = nullptr;  // in font units
  unsigned Glyph(std::uint32_t character) const { return FT_Get_Char_Index(face, character); }
  // Replaces the glyph loaded before in the face's only slot. Without scaling, its measures and
  // outline stay in font units.
  void Load(unsigned glyph) const {
    FT_Load_Glyph(face, glyph, FT_LOAD_NO_SCALE | FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP);
  }
};

namespace {

constexpr std::uint32_t kNoEntry = 0x26D4, kWarning = 0x26A0;
const char* const kFolder = "/usr/share/fonts/truetype/";
const char* const kFallback = "dejavu/DejaVuSans.ttf";

const char* FileOf(int weight) {
  return weight >= 800   ? "manrope/Manrope-ExtraBold.ttf"
         : weight >= 700 ? "manrope/Manrope-Bold.ttf"
         : weight >= 600 ? "manrope/Manrope-SemiBold.ttf"
                         : "manrope/Manrope-Medium.ttf";
}

FT_Face OpenFace(const std::string& path) {
  static const FT_Library library = [] {
    FT_Library made = nullptr;
    FT_Init_FreeType(&made);
    return made;
  }();
  FT_Face face = nullptr;
  return FT_New_Face(library, path.c_str(), 0, &face) == 0 ? face : nullptr;
}

// How much closer two characters stand than the first one's width, in font units.
float Moved(hb_font_t* font, std::uint32_t left, std::uint32_t right, unsigned left_glyph) {
  // One buffer serves all calls, so it is cleared first, which also drops its script and
  // direction; they are guessed anew for each pair.
  static hb_buffer_t* const pair = hb_buffer_create();
  const std::uint32_t characters[] = {left, right};
  hb_buffer_clear_contents(pair);
  hb_buffer_add_codepoints(pair, characters, 2, 0, 2);
  hb_buffer_guess_segment_properties(pair);
  hb_shape(font, pair, nullptr, 0);
  unsigned count = 0;
  const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(pair, &count);
  if (count != 2) return 0;  // drawn as one: we draw each by itself
  // Negative when the pair stands closer: a first advance of 600 that is shaped to 580 gives -20.
  return static_cast<float>(places[0].x_advance - hb_font_get_glyph_h_advance(font, left_glyph));
}

}  // namespace

Font& Font::Of(int weight) {
  static std::map<std::string, std::unique_ptr<Font>> fonts;
  static Font* last = nullptr;
  static int last_weight = -1;
  if (weight == last_weight) return *last;
  // Kept by file, not by weight, so 600 and 650 share one Font. If the constructor throws, the
  // entry stays empty and the next call tries again.
  auto& font = fonts[FileOf(weight)];
  if (!font) font.reset(new Font(weight));
  last_weight = weight;
  return *(last = font.get());
}

Font::Font(int weight) {
  const auto open = [](const char* file) {
    static std::map<std::string, std::unique_ptr<Face>> faces;
    auto& face = faces[file];
    if (face) return face.get();
    face = std::make_unique<Face>();
    face->face = OpenFace(std::string(kFolder) + file);
    // A file that did not open is kept too, as a Face with a null face, and is not tried again.
    // The pointer handed out is thus never null; its face must be tested.
    if (!face->face) return face.get();
    face->em = static_cast<float>(face->face->units_per_EM);
    hb_blob_t* blob = hb_blob_create_from_file((std::string(kFolder) + file).c_str());
    hb_face_t* shapes = hb_face_create(blob, 0);
    face->shaper = hb_font_create(shapes);
    // The font holds its own reference to the face, and the face to the blob, so ours can go.
    hb_face_destroy(shapes);
    hb_blob_destroy(blob);
    return face.get();
  };
  fallback_ = open(kFallback);
  face_ = open(FileOf(weight));
  if (!face_->face) face_ = fallback_;
  if (!face_->face) throw std::runtime_error("no font: install fonts-manrope and fonts-dejavu-core");
}

const Font::Character& Font::Get(std::uint32_t character) {
  const auto [at, fresh] = characters_.try_emplace(character);
  Character& made = at->second;
  if (!fresh) return made;
  const std::uint32_t wanted = character == kNoEntry ? kWarning : character;
  made.glyph = face_->Glyph(wanted);
  // Glyph 0 means that the face lacks the character. The fallback is used only if it has it;
  // otherwise glyph 0 of the main face stays and shows that font's sign for a missing character.
  made.fallback = made.glyph == 0 && fallback_->face && fallback_->Glyph(wanted) != 0;
  const Face& face = made.fallback ? *fallback_ : *face_;
  if (made.fallback) made.glyph = face.Glyph(wanted);
  face.Load(made.glyph);
  const FT_GlyphSlot slot = face.face->glyph;
  made.advance = static_cast<float>(slot->metrics.horiAdvance) / face.em;
  FT_BBox box;
  // This box encloses the curves' control points as well, so it can be somewhat larger than the
  // ink itself.
  FT_Outline_Get_CBox(&slot->outline, &box);
  if (slot->outline.n_points > 0)
    made.ink = {static_cast<float>(box.xMin) / face.em, static_cast<float>(box.yMin) / face.em,
                static_cast<float>(box.xMax - box.xMin) / face.em, static_cast<float>(box.yMax - box.yMin) / face.em};
  return made;
}

float Font::Kern(std::uint32_t left, std::uint32_t right) {
  const auto [at, fresh] = kerns_.try_emplace(std::uint64_t{left} << 32 | right);
  if (!fresh) return at->second;
  const Character a = Get(left), b = Get(right);
  // Characters from different faces have no common kerning table, so a pair with a fallback
  // character is left at 0.
  return at->second = a.fallback || b.fallback ? 0 : Moved(face_->shaper, left, right, a.glyph) / face_->em;
}

float Font::digit_width() {
  if (digit_width_ == 0)
    for (std::uint32_t digit = '0'; digit <= '9'; ++digit) digit_width_ = std::max(digit_width_, Get(digit).advance);
  return digit_width_;
}

void Font::Outline(std::uint32_t character, Vec2 origin, float scale, Contours& out) {
  const Character& known = Get(character);
  const Face& face = known.fallback ? *fallback_ : *face_;
  // Get loads a glyph only the first time, and the slot may hold another one by now.
  face.Load(known.glyph);
  struct Pen {
    Contours& out;
    Vec2 origin;
    float scale;
    Vec2 At(const FT_Vector* p) const {
      return origin + Vec2{static_cast<float>(p->x) * scale, static_cast<float>(p->y) * scale};
    }
  } pen{out, origin, scale / face.em};
  FT_Outline_Funcs functions{};
  functions.move_to = [](const FT_Vector* to, void* p) {
    auto& pen = *static_cast<Pen*>(p);
    return pen.out.MoveTo(pen.At(to)), 0;
  };
  functions.line_to = [](const FT_Vector* to, void* p) {
    auto& pen = *static_cast<Pen*>(p);
    return pen.out.LineTo(pen.At(to)), 0;
  };
  functions.conic_to = [](const FT_Vector* b, const FT_Vector* to, void* p) {
    auto& pen = *static_cast<Pen*>(p);
    return pen.out.QuadTo(pen.At(b), pen.At(to)), 0;
  };
  functions.cubic_to = [](const FT_Vector* b, const FT_Vector* c, const FT_Vector* to, void* p) {
    auto& pen = *static_cast<Pen*>(p);
    return pen.out.CubicTo(pen.At(b), pen.At(c), pen.At(to)), 0;
  };
  FT_Outline_Decompose(&face.face->glyph->outline, &functions, &pen);
}

}  // namespace engine
