#include "engine/screen/painter.h"

#include "engine/painting.h"
#include "engine/screen/pieces.h"

namespace engine {
namespace {

constexpr int kShadowOrder = -5;  // shadows lie on floors and under everything else
constexpr int kPhoneClip = 1;     // the first one, where a window is larger than the phone
constexpr float kSamePlace = 0.002f;

struct Item {
  int order;
  float depth;
  std::uint64_t id;
  Renderer* renderer;
};

// The picture in numbers: what a camera makes of the world.
Lens LensOf(const Camera& camera, int height) {
  Lens lens;
  const Quat turn = camera.object().world_rotation();
  lens.view = camera.ViewProjection();
  lens.eye = camera.object().world_position();
  lens.right = turn * Vec3{1, 0, 0};
  lens.up = turn * Vec3{0, 1, 0};
  lens.forward = turn * Vec3{0, 0, 1};
  lens.central = !camera.orthographic;
  lens.near = camera.near_plane;
  lens.far = camera.far_plane;
  const float half = camera.enlarged * static_cast<float>(height) / 2;
  lens.pixels = half / (camera.orthographic ? camera.size : std::tan(camera.field_of_view * kDegrees / 2));
  return lens;
}

// A canvas fills the screen; its root's place is the middle.
Lens CanvasLens(const Canvas& canvas, int height) {
  constexpr float kDepth = 1000;
  const Vec2 size = Screen::canvas();
  const Vec3 at = canvas.object().world_position();
  Lens lens;
  lens.view.m = {
      2 / size.x,     0, 0, 0, 0, 2 / size.y, 0, 0, 0, 0, 1 / kDepth, 0, -2 * at.x / size.x, -2 * at.y / size.y,
      -at.z / kDepth, 1};
  lens.eye = at;
  lens.near = -kDepth;
  lens.far = kDepth;
  lens.pixels = static_cast<float>(height) / size.y;
  return lens;
}

// Whether some of a ball may lie in the picture, between its four sides and beyond the near plane.
bool Within(const Mat4& view, const Sphere& ball) {
  constexpr std::pair<int, float> kSides[] = {{0, 1}, {0, -1}, {1, 1}, {1, -1}, {2, 1}};
  return std::ranges::all_of(kSides, [&](const auto& side) {
    const auto inwards = [&](int i) { return view.m[4 * i + 3] + side.second * view.m[4 * i + side.first]; };
    const Vec3 way{inwards(0), inwards(1), inwards(2)};
    return Dot(way, ball.at) + inwards(3) >= -ball.radius * Length(way);
  });
}

// What is round is left out when neither it nor its shadow is seen.
bool Seen(const Renderer& renderer, const Mat4& view) {
  if (renderer.kind() == Renderer::Kind::Sprite) {
    const Sprite& sprite = static_cast<const Sprite&>(renderer);
    const Vec3 scale = sprite.object().world_scale();
    return Within(view, {sprite.object().world_position(), Length(Scaled(scale, sprite.extents()))});
  }
  if (renderer.kind() != Renderer::Kind::Ball) return true;
  Sphere ball = SphereOf(static_cast<const Ball&>(renderer));
  const BoardLight& light = board_light();
  const float fall = std::max({light.floor_depth, ball.radius, ball.at.z}) - ball.at.z;
  if (static_cast<const Ball&>(renderer).casts_shadow)
    ball.radius += ball.radius / 2 + fall * (1 + Length(light.slant));
  return Within(view, ball);
}

bool Solid(const Renderer& r) { return r.kind() == Renderer::Kind::Ball || r.kind() == Renderer::Kind::Tube; }

float Depth(const Renderer& renderer, const Lens& lens) {
  if (renderer.kind() == Renderer::Kind::Tube) {
    const Tube& tube = static_cast<const Tube&>(renderer);
    if (tube.points.empty()) return 0;
    // An arc lies where its middle is. A stick lies between what it joins, but near its beginning: those of one ring
    // then follow one another and are drawn together.
    const Vec3 middle = tube.points[tube.points.size() / 2];
    const Vec3 within = tube.points.size() > 2 ? middle : Mix(tube.points.front(), middle, 0.1f);
    return lens.Away(tube.world_space ? within : tube.object().ToWorld(within));
  }
  if (renderer.kind() == Renderer::Kind::Ball && static_cast<const Ball&>(renderer).in_front) return -1e9f;
  const Vec3 at = renderer.object().world_position();
  return Solid(renderer) ? lens.Away(at) : at.z;  // what is flat lies in layers over the board, whatever the view
}

bool FillsPhone(const Rect& rect) {
  const Box2 box = rect.on_screen();
  return box.x <= 0 && box.y <= 0 && box.x + box.width >= static_cast<float>(Screen::width()) &&
         box.y + box.height >= static_cast<float>(Screen::height());
}

bool Inside(const Object& canvas) { return canvas.parent() && canvas.parent()->find_in_parents<Canvas>(); }

}  // namespace

class Painter::Work {
 public:
  std::uint64_t Paint(const View& phone, const View& window, bool sums_only);
  PicturePtr Capture(const Camera& camera, int width, int height);
  int draws() const { return sheet_.draws; }
  std::size_t drawn() const { return Atlas::Get().drawn + sheet_.textures.drawn; }

 private:
  void FindCanvases();
  void PaintCamera(const Camera& camera);
  void AddWorld(const Camera& camera);
  void AddBall(Ball& ball);
  void AddTube(Tube& tube);
  void PaintCanvases(const Camera* camera);
  void AddTree(Object& object, float alpha, bool shown);
  void AddImage(Image& image, const Rect& rect);
  void SetView(const View& phone, const View& window);

  View view_, window_;  // the phone's, and all that is painted
  Colour background_;   // of what was cleared last
  Sheet sheet_;
  Pieces pieces_{sheet_};
  std::uint32_t picture_ = 0;
  std::vector<Item> items_;
  struct Drawn {
    Sphere sphere;
    const Ball* ball;
  };
  std::vector<Drawn> balls_;  // of this picture, from far to near
  struct RodEnd {
    Vec3 at, away;  // the way into the rod
    Colour colour;
  };
  std::vector<RodEnd> rod_ends_;  // likewise
  std::vector<Canvas*> canvases_;
  std::vector<Camera*> cameras_;
};

// Canvases first: what hangs below one is not part of the world.
void Painter::Work::FindCanvases() {
  ++picture_;
  canvases_.clear();
  for (Canvas* canvas : Canvas::All())
    if (!canvas->gone() && canvas->object().active() && !Inside(canvas->object())) canvases_.push_back(canvas);
  std::sort(canvases_.begin(), canvases_.end(), [](const Canvas* a, const Canvas* b) {
    return std::tuple(a->stack, a->order, a->id()) < std::tuple(b->stack, b->order, b->id());
  });
  for (Canvas* canvas : canvases_) AddTree(canvas->object(), 1, false);
}

void Painter::Work::SetView(const View& phone, const View& window) {
  view_ = phone, window_ = window;
  const auto width = static_cast<float>(window.width), height = static_cast<float>(window.height);
  sheet_.fit = {{static_cast<float>(phone.width) / width, 0, 0, 0, 0, static_cast<float>(phone.height) / height, 0, 0,
                 0, 0, 1, 0, static_cast<float>(2 * (phone.x - window.x) + phone.width) / width - 1,
                 static_cast<float>(2 * (phone.y - window.y) + phone.height) / height - 1, 0, 1}};
}

std::uint64_t Painter::Work::Paint(const View& phone, const View& window, bool sums_only) {
  SetView(phone, window);
  sheet_.draws = 0;
  sheet_.sum = 0;
  sheet_.sums_only = sums_only;
  sheet_.textures.NextFrame();
  FindCanvases();
  cameras_.clear();
  for (Camera* camera : Camera::All())
    if (camera->running()) cameras_.push_back(camera);
  std::sort(cameras_.begin(), cameras_.end(), [](const Camera* a, const Camera* b) {
    return std::tuple(a->order, a->id()) < std::tuple(b->order, b->id());
  });
  glViewport(window.x, window.y, window.width, window.height);
  if (cameras_.empty() || !cameras_.front()->clears) sheet_.Clear(window, Colour{0, 0, 0, 1});
  for (const Camera* camera : cameras_) PaintCamera(*camera);
  PaintCanvases(nullptr);
  sheet_.sums_only = false;
  return sheet_.sum;
}

void Painter::Work::PaintCamera(const Camera& camera) {
  if (camera.clears) background_ = camera.background;
  sheet_.Clear(window_, camera.clears ? std::optional(camera.background) : std::nullopt);
  pieces_.lens = LensOf(camera, view_.height);
  sheet_.Begin(view_, pieces_.lens, board_light().ground);
  AddWorld(camera);
  glEnable(GL_DEPTH_TEST);
  sheet_.Flush();
  glDisable(GL_DEPTH_TEST);
  PaintCanvases(&camera);
}

void Painter::Work::AddWorld(const Camera& camera) {
  const Lens& lens = pieces_.lens;
  const Mat4 view = sheet_.fit * lens.view;
  items_.clear();
  for (Renderer* r : Renderer::All())
    if (r->on_canvas_ != picture_ && r->shown() && (camera.layers >> static_cast<int>(r->object().layer()) & 1) &&
        Seen(*r, view))
      items_.push_back({r->sorting_order, Depth(*r, lens), r->id(), r});
  const bool solid = std::ranges::any_of(items_, [](const Item& i) { return Solid(*i.renderer); });
  const auto place = [solid](const Item& i) {
    return std::pair(solid ? StandingOf(*i.renderer) : Standing::Flat, i.order);
  };
  std::sort(items_.begin(), items_.end(), [&](const Item& a, const Item& b) {
    const auto first = place(a), second = place(b);
    if (first.first != second.first || (first.first != Standing::Solid && first != second)) return first < second;
    return a.depth != b.depth ? a.depth > b.depth : a.id < b.id;
  });
  balls_.clear();
  rod_ends_.clear();
  pieces_.alpha = 1;
  bool shadows = false;
  const auto add_shadows = [&] {
    shadows = true;
    for (const Item& item : items_)
      if (Solid(*item.renderer)) pieces_.AddShadow(*item.renderer);
    sheet_.Push(Sheet::Way::Shadow);
  };
  for (const Item& item : items_) {
    if (!shadows && (item.order >= kShadowOrder || StandingOf(*item.renderer) == Standing::Solid)) add_shadows();
    if (item.renderer->kind() == Renderer::Kind::Ball)
      AddBall(static_cast<Ball&>(*item.renderer));
    else if (item.renderer->kind() == Renderer::Kind::Tube)
      AddTube(static_cast<Tube&>(*item.renderer));
    else
      pieces_.Add(*item.renderer);
  }
}

// Those before it in the list stand behind it.
void Painter::Work::AddBall(Ball& ball) {
  const Sphere sphere = SphereOf(ball), *met = nullptr;
  for (const Drawn& other : balls_) {
    const float apart = Length(other.sphere.at - sphere.at);
    const bool cuts = apart < sphere.radius + other.sphere.radius &&
                      apart > std::max(sphere.radius, other.sphere.radius) / 2 && other.ball->colour.a > 0;
    if (cuts && !ball.in_front) met = &other.sphere;
  }
  pieces_.AddBall(ball, met ? *met : Sphere{});
  if (!ball.in_front)
    for (const Drawn& other : balls_)
      if (ShowsThrough(other.sphere, sphere) && pieces_.lens.Covers(sphere, other.sphere))
        pieces_.AddHidden(*other.ball, ball);
  balls_.push_back({sphere, &ball});
}

// Where pieces of different colours join, the later one shares the pixels along the seam.
void Painter::Work::AddTube(Tube& tube) {
  std::array<Seam, 2> seams;
  if (tube.loop || tube.points.size() < 2 || !tube.casts_shadow) return pieces_.AddTube(tube);
  const auto place = [&](std::size_t i) {
    return tube.world_space ? tube.points[i] : tube.object().ToWorld(tube.points[i]);
  };
  const std::size_t last = tube.points.size() - 1, earlier = rod_ends_.size();
  for (const bool far : {false, true}) {
    const Vec3 at = place(far ? last : 0), away = Normalised(place(far ? last - 1 : 1) - at);
    for (std::size_t i = 0; i < earlier; ++i)
      if (const RodEnd& other = rod_ends_[i]; other.colour != tube.colour && Length(other.at - at) < kSamePlace)
        seams[far].Meet(away, other.away);
    rod_ends_.push_back({at, away, tube.colour});
  }
  pieces_.AddTube(tube, seams);
}

void Painter::Work::PaintCanvases(const Camera* camera) {
  const Box2 phone{0, 0, static_cast<float>(view_.width), static_cast<float>(view_.height)};
  bool begun = false;
  for (Canvas* canvas : canvases_) {
    if (canvas->camera.get() != camera || !canvas->enabled()) continue;
    const bool in_world = camera && !camera->running();
    if (!begun || !in_world) {
      if (begun) sheet_.Flush();
      pieces_.lens = in_world ? LensOf(*camera, view_.height) : CanvasLens(*canvas, view_.height);
      sheet_.Begin(view_, pieces_.lens, background_);
      if (!(view_ == window_)) sheet_.clip = sheet_.AddClip(phone, 0);
      pieces_.ground = background_;
      begun = true;
    }
    AddTree(canvas->object(), 1, true);
  }
  if (begun) sheet_.Flush();
}

// A ground or a veil that fills the phone fills the window beside it too, and a ball's shadow falls there.
void Painter::Work::AddImage(Image& image, const Rect& rect) {
  Box2 box = rect.local();
  const bool fills = view_ != window_ && !image.picture && !image.ball && FillsPhone(rect);
  if (fills) {
    const Vec2 middle = box.centre();
    box.width *= 2 * static_cast<float>(window_.width) / static_cast<float>(view_.width);
    box.height *= 2 * static_cast<float>(window_.height) / static_cast<float>(view_.height);
    box.x = middle.x - box.width / 2, box.y = middle.y - box.height / 2;
  }
  const int clip = sheet_.clip;
  if (fills || (image.ball && clip == kPhoneClip)) sheet_.clip = 0;
  pieces_.AddImage(image, box);
  sheet_.clip = clip;
}

// Children lie over their parent, later ones over earlier ones. Not shown: only marks what belongs to a canvas.
void Painter::Work::AddTree(Object& object, float alpha, bool shown) {
  const ScrollView* scroll = nullptr;
  const Rect* rect = nullptr;
  for (const auto& component : object.components()) {
    if (component->gone() || !component->enabled()) continue;
    const Component& c = *component;
    if (c.is<Group>())
      alpha *= static_cast<const Group&>(c).alpha;
    else if (c.is<Rect>())
      rect = static_cast<const Rect*>(&c);
    else if (c.is<ScrollView>())
      scroll = static_cast<const ScrollView*>(&c);
  }
  if (shown && alpha <= 0) return;
  for (const auto& component : object.components()) {
    auto* renderer = dynamic_cast<Renderer*>(component);
    if (!renderer) continue;
    renderer->on_canvas_ = picture_;
    if (!shown || !renderer->shown()) continue;
    pieces_.alpha = alpha;
    if (renderer->kind() != Renderer::Kind::Image)
      pieces_.Add(*renderer);
    else if (rect)
      AddImage(static_cast<Image&>(*renderer), *rect);
  }
  const int outer = sheet_.clip;
  if (shown && scroll && rect) {
    const Box2 box = rect->on_screen();
    const float scale = static_cast<float>(view_.height) / static_cast<float>(Screen::height());
    sheet_.clip = sheet_.AddClip({box.x * scale, box.y * scale, box.width * scale, box.height * scale},
                                 scroll->fade * pieces_.lens.pixels);
  }
  for (Object* child : object.children())
    if (child->active_self()) AddTree(*child, alpha, shown);
  sheet_.clip = outer;
}

PicturePtr Painter::Work::Capture(const Camera& camera, int width, int height) {
  gl::Target target(width, height);
  Painting& now = painting();
  const View phone = view_, window = window_;
  const auto sum = sheet_.sum;
  SetView({0, 0, width, height}, {0, 0, width, height});
  now.width = width, now.height = height;
  FindCanvases();
  glViewport(0, 0, width, height);
  PaintCamera(camera);
  now.width = now.height = 0;
  SetView(phone, window);
  sheet_.sum = sum;
  return target.Read();
}

namespace {

// Draws aside and leaves what is bound, and where it draws, as it was.
PicturePtr Aside(const std::function<PicturePtr()>& draw) {
  GLint bound = 0, view[4];
  glGetIntegerv(GL_FRAMEBUFFER_BINDING, &bound);
  glGetIntegerv(GL_VIEWPORT, view);
  const PicturePtr picture = draw();
  glBindFramebuffer(GL_FRAMEBUFFER, static_cast<GLuint>(bound));
  glViewport(view[0], view[1], view[2], view[3]);
  return picture;
}

}  // namespace

Painter::Painter() : work_(std::make_unique<Work>()) {
  painting().capture = [this](const Camera& camera, int width, int height) {
    return Aside([&] { return work_->Capture(camera, width, height); });
  };
  painting().screen = [this] {
    return Aside([this] {
      gl::Target target(Screen::width(), Screen::height());
      Paint({0, 0, target.width(), target.height()});
      return target.Read();
    });
  };
}

Painter::~Painter() { painting().capture = nullptr, painting().screen = nullptr; }
std::uint64_t Painter::Paint(const View& phone, const View& window) { return work_->Paint(phone, window, false); }
std::uint64_t Painter::Sum(const View& phone, const View& window) { return work_->Paint(phone, window, true); }
int Painter::draws() const { return work_->draws(); }
std::size_t Painter::drawn() const { return work_->drawn(); }

}  // namespace engine
