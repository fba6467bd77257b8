#pragma once
#include <optional>
#include <vector>

#include "core/widgets.h"

namespace QV {

// The panel of a card: the ground's colour, with its soft shadow.
engine::Image& Card_Panel(const Widgets& widgets, engine::Vec2 at, float height);
engine::Image& Card_Scrim(const Widgets& widgets);
engine::Button& Close_Disc(const Widgets& below_panel, std::function<void()> close);

// A card over its scrim. Most are one stack: what is added stands under what came before, at the distances that all
// cards keep, and the card is as high as it must be. What has a place of its own is put `on` it.
class Card final : public QVComponent {
 public:
  // Without `close` there is no disc to close it. `rest` is the height of its middle on the screen.
  static Card& Make(const Widgets& widgets, float rest, std::function<void()> close);

  engine::Text& Title(std::string_view text);
  engine::Text& Caption(std::string_view text);
  engine::Text& Small_Caption(std::string_view text);  // in capitals
  engine::Object& Picture(std::string_view name, engine::Vec2 size);
  void Badge(std::string_view icon);  // on a large disc
  engine::Text& Words(std::string_view text);
  engine::Button& Pill(std::string_view name, std::string_view text, std::function<void()> act, float width = 400);
  engine::Button& Blue(std::string_view name, std::string_view text, std::function<void()> act);
  engine::Button& Choice(std::string_view name, std::string_view text,
                         std::function<void()> act);  // two stand side by side

  void Arrange();  // after texts have changed or parts were hidden: what stands already keeps its place
  const Widgets& on() const { return *on_; }  // places count from the middle of the panel's upper edge
  float height() const { return object().find<engine::Rect>()->size().y; }

  SceneRef<engine::Image> scrim{this, "scrim"};
  float lowest = 0;  // an own part ends here: the stack goes on below

 protected:
  void OnStart() override;
  void OnLateFrame() override;  // the scrim is as strong as the card is near

 private:
  enum class Kind { Edge, Title, Caption, Picture, Words, Pill, Blue, Choice };
  struct Part {
    Kind kind;
    Ref<engine::Object> object;
    Ref<engine::Text> text;  // as high as its lines
    float wide = 0;          // at most
  };
  static float Gap(Kind above, Kind below);
  static float Height(const Part& part);
  template <class T>
  T& Add(Kind kind, T& part);

  std::optional<Widgets> on_;
  std::vector<Part> parts_;
  float rest_ = 0, came_with_ = 0;  // its height when it came
};

// A view of the kind that core/card_view.h describes, at the root of the scene: `fill` puts the parts on its
// card.
template <class View, class Fill>
Ref<engine::Object> Make_Card_View(std::string_view name, float rest, Fill&& fill) {
  return engine::Object::Build(name, {}, [&](engine::Object& root) {
    root.add<engine::Canvas>(engine::Stack::Views);
    auto& look = root.add<QVLightDarkModeController>();
    View& view = root.add<View>();
    Card& card = Card::Make(Widgets(root, look), rest, [&view] { view.Close_View(); });
    view.parent_view = root;
    view.card_view = card.object();
    fill(view, card);
    card.Arrange();
  });
}

}  // namespace QV
