#include "admin/page.h"

#include <algorithm>
#include <utility>

namespace QV {
namespace {

constexpr float kSectionHeight = 46, kToggleHeight = 52;
constexpr float kBelowOpen = 4, kBelowClosed = 6;

bool Same_Button(const PanelButton& a, const PanelButton& b) {
  return a.label == b.label && a.lit == b.lit && !a.press == !b.press;
}

}  // namespace

bool PanelPage::Part::Looks_Like(const Part& o) const {
  return kind == o.kind && text == o.text && value == o.value && card == o.card && below == o.below &&
         std::ranges::equal(buttons, o.buttons, Same_Button);
}

bool PanelPage::Looks_Like(const PanelPage& other) const {
  return std::ranges::equal(parts_, other.parts_, [](const Part& a, const Part& b) { return a.Looks_Like(b); });
}

void PanelPage::Add(Part part) {
  part.card = card_;
  parts_.push_back(std::move(part));
}

bool PanelPage::Fold(std::string_view title) {
  const bool open = (*folds_)[std::string(title)];
  Section(title, open, [folds = folds_, title = std::string(title), open] { (*folds)[title] = !open; });
  return open;
}

void PanelPage::Section(std::string_view title, bool open, std::function<void()> press) {
  Add({Kind::Section, "", "", {{(open ? "v   " : ">   ") + std::string(title), std::move(press)}}, kSectionHeight});
  Gap(open ? kBelowOpen : kBelowClosed);
}

void PanelPage::Card() { card_ = ++cards_; }

void PanelPage::End_Card(float below) {
  card_ = 0;
  Gap(below);
}

void PanelPage::Item(std::string_view label, std::function<void()> press, float height) {
  Add({Kind::Item, "", "", {{std::string(label), std::move(press)}}, height});
}

void PanelPage::Toggle(std::string_view name, std::string_view state, bool on, std::function<void()> press) {
  Add({Kind::Toggle, "", "", {{std::string(name) + "\n" + std::string(state), std::move(press), on}}, kToggleHeight});
}

void PanelPage::Buttons(std::vector<PanelButton> buttons, float height, float size) {
  Add({Kind::Buttons, "", "", std::move(buttons), height, size});
}

void PanelPage::Pairs(std::vector<PanelButton> buttons) {
  constexpr float kBelow = 6;
  buttons.resize((buttons.size() + 1) / 2 * 2);
  for (std::size_t i = 0; i < buttons.size(); i += 2) {
    Buttons({std::move(buttons[i]), std::move(buttons[i + 1])}, 46, 14);
    Gap(kBelow);
  }
}

void PanelPage::Gap(float points) {
  if (!parts_.empty()) parts_.back().below += points;
}

}  // namespace QV
