#pragma once
#include <functional>
#include <map>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace QV {

struct PanelButton {
  std::string label;            // none: room without a button
  std::function<void()> press;  // none: greyed, and does nothing
  bool lit = false;             // the choice in force
};

// A tester's choice among the values of one override.
template <class Value>
struct PanelChoice {
  bool allowed;
  Value current;
  std::function<std::string(Value)> label;
  std::function<void(Value)> choose;
};

// What a tab holds, from top to bottom. Tabs write it anew for every frame; the panel shows what has changed.
class PanelPage {
 public:
  enum class Kind { Section, Item, Toggle, Buttons, Reading, Heading, Note };
  struct Part {
    Kind kind;
    std::string text = {}, value = {};      // of a reading: its name and its value
    std::vector<PanelButton> buttons = {};  // side by side
    float height = 0, size = 0;             // of buttons, in points
    int card = 0;                           // what has the same number stands on one card; 0: on none
    float below = 0;                        // points
    bool Looks_Like(const Part& other) const;
  };

  explicit PanelPage(std::map<std::string, bool, std::less<>>& folds) : folds_(&folds) {}

  // --- on the panel
  bool Fold(std::string_view title);  // opens and closes what follows; answers whether it is open
  void Section(std::string_view title, bool open, std::function<void()> press);
  void Card();  // what follows stands on a card
  void End_Card(float below = 8);

  // --- on a card, or beside it
  void Reading(std::string_view name, std::string_view value) {
    Add({Kind::Reading, std::string(name), std::string(value)});
  }
  void Heading(std::string_view text) { Add({Kind::Heading, std::string(text)}); }
  void Note(std::string_view text) { Add({Kind::Note, std::string(text)}); }
  void Item(std::string_view label, std::function<void()> press, float height = 44);
  void Toggle(std::string_view name, std::string_view state, bool on, std::function<void()> press);
  void Buttons(std::vector<PanelButton> buttons, float height = 40, float size = 13);
  void Pairs(std::vector<PanelButton> buttons);  // two to a row
  template <class Value>
  void Choices(std::span<const Value> values, const PanelChoice<Value>& choice, float height = 46, float size = 14) {
    std::vector<PanelButton> row;
    for (const Value& value : values) {
      const bool lit = choice.allowed && value == choice.current;
      const std::function<void()> act = [=] {
        if (!lit) choice.choose(value);
      };
      row.push_back({(lit ? "> " : "") + choice.label(value), choice.allowed ? act : nullptr, lit});
    }
    Buttons(std::move(row), height, size);
  }
  void Gap(float points);

  const std::vector<Part>& parts() const { return parts_; }
  bool Looks_Like(const PanelPage& other) const;

 private:
  void Add(Part part);
  std::map<std::string, bool, std::less<>>* folds_;
  std::vector<Part> parts_;
  int card_ = 0, cards_ = 0;
};

}  // namespace QV
