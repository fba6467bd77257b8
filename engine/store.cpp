#include "engine/store.h"

#include <charconv>
#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <utility>

namespace engine {
namespace {

namespace fs = std::filesystem;
constexpr std::string_view kMagic = "store 1 ";  // then how many values follow, each "LENGTH LENGTH\nkeyvalue\n"

void Append(std::string& file, std::string_view key, std::string_view value) {
  file.append(std::to_string(key.size())).append(1, ' ').append(std::to_string(value.size())).append(1, '\n');
  file.append(key).append(value).append(1, '\n');
}

// Reads a file from front to back; broken() once anything was not as written.
class Reader {
 public:
  explicit Reader(std::string_view text) : text_(text) {}

  bool broken() const { return broken_; }
  bool at_end() const { return text_.empty(); }
  void Expect(std::string_view word) {
    if (Take(word.size()) != word) broken_ = true;
  }
  std::size_t Number(char end) {
    std::size_t number = 0;
    const auto [stop, error] = std::from_chars(text_.data(), text_.data() + text_.size(), number);
    Take(static_cast<std::size_t>(stop - text_.data()));
    if (error != std::errc()) broken_ = true;
    Expect({&end, 1});
    return number;
  }
  std::string_view Take(std::size_t size) {
    if (size > text_.size()) broken_ = true;
    const std::string_view taken = text_.substr(0, size);
    text_.remove_prefix(taken.size());
    return taken;
  }

 private:
  std::string_view text_;
  bool broken_ = false;
};

using Values = std::map<std::string, std::string, std::less<>>;

std::optional<Values> Parse(std::string_view file) {
  Reader in(file);
  Values values;
  in.Expect(kMagic);
  for (std::size_t left = in.Number('\n'); left > 0 && !in.broken(); --left) {
    const std::size_t key_size = in.Number(' '), value_size = in.Number('\n');
    const std::string_view key = in.Take(key_size), value = in.Take(value_size);
    in.Expect("\n");
    values.emplace(key, value);
  }
  if (in.broken() || !in.at_end()) return std::nullopt;
  return values;
}

std::optional<Values> ReadFile(const std::string& path) {
  std::ifstream in(path, std::ios::binary);
  if (!in) return std::nullopt;
  return Parse(std::string(std::istreambuf_iterator<char>(in), {}));
}

std::string Format(const Values& values) {
  std::string file(kMagic);
  file.append(std::to_string(values.size())).append(1, '\n');
  for (const auto& [key, value] : values) Append(file, key, value);
  return file;
}

// Aside first, so that the old file stands until the new one is whole.
bool WriteFile(const std::string& path, const std::string& file) {
  const std::string aside = path + ".new";
  {
    std::ofstream out(aside, std::ios::binary | std::ios::trunc);
    out.write(file.data(), static_cast<std::streamsize>(file.size()));
    if (!out.flush()) return false;
  }
  std::error_code failed;
  fs::rename(aside, path, failed);
  return !failed;
}

// Out of the way under a name of its own. False when that failed, and the file still stands where it was.
bool KeepAside(const std::string& path) {
  std::error_code failed;
  std::string aside = path + ".unreadable";
  for (int i = 2; fs::exists(aside, failed); ++i) aside = path + ".unreadable-" + std::to_string(i);
  fs::rename(path, aside, failed);
  return !failed;
}

}  // namespace

Store& Store::Get() {
  static Store& store = *new Store;
  return store;
}

void Store::Open(const std::string& path) {
  Settle();
  path_ = path;
  values_.clear();
  changed_ = due_ = unreadable_ = false;
  std::error_code failed;
  if (path.empty() || !fs::exists(path, failed)) return;
  if (auto values = ReadFile(path)) {
    values_ = std::move(*values);
    return;
  }
  unreadable_ = true;
  if (!KeepAside(path)) path_.clear();  // nothing may replace it: this launch stays in memory
}

std::optional<std::string> Store::get(std::string_view key) const {
  const auto value = values_.find(key);
  return value == values_.end() ? std::nullopt : std::optional(value->second);
}

void Store::set(std::string_view key, std::string_view value) {
  const auto old = values_.find(key);
  if (old != values_.end() && old->second == value) return;
  changed_ = true;
  if (old == values_.end())
    values_.emplace(key, value);
  else
    old->second = value;
}

bool Store::has(std::string_view key) const { return values_.contains(key); }

void Store::remove(std::string_view key) {
  const auto old = values_.find(key);
  if (old == values_.end()) return;
  values_.erase(old);
  changed_ = true;
}

void Store::clear() {
  changed_ = changed_ || !values_.empty();
  values_.clear();
}

void Store::Settle() {
  if (writing_.valid() && !writing_.get()) changed_ = true;
}

bool Store::Save() {
  Settle();
  if (changed_ && !path_.empty()) changed_ = !WriteFile(path_, Format(values_));
  return !changed_ || path_.empty();
}

void Store::SaveWhenDue() {
  if (!due_ || (writing_.valid() && writing_.wait_for(std::chrono::seconds(0)) != std::future_status::ready)) return;
  due_ = false;
  Settle();
  if (!std::exchange(changed_, false) || path_.empty()) return;
  writing_ = std::async(std::launch::async, WriteFile, path_, Format(values_));
}

std::string DataFolder() {
  const char* data = std::getenv("XDG_DATA_HOME");
  const char* home = std::getenv("HOME");
  const fs::path root = data && *data == '/' ? fs::path(data) : fs::path(home ? home : ".") / ".local/share";
  std::error_code failed;
  fs::create_directories(root / "jj2", failed);
  return (root / "jj2").string();
}

}  // namespace engine
