#pragma once
#include <future>
#include <map>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// Text under text keys. Writes stay in memory until saved; saving writes aside and renames. A file that could not be
// read is kept aside and never replaced by what the app began with. Absent differs from empty.
class Store {
 public:
  static Store& Get();  // the player's

  void Open(const std::string& path);  // "" keeps all in memory
  std::optional<std::string> get(std::string_view key) const;
  void set(std::string_view key, std::string_view value);
  bool has(std::string_view key) const;
  void remove(std::string_view key);
  void clear();
  bool Save();  // now; false when it could not be written. Cheap when nothing changed.
  // At the end of this frame, once for all who ask, and beside the game: a slow disk holds up no frame.
  void SaveSoon() { due_ = true; }
  void SaveWhenDue();
  void Settle();  // until what is being written is on the disk
  bool unreadable() const { return unreadable_; }
  const std::map<std::string, std::string, std::less<>>& values() const { return values_; }

 private:
  std::string path_;
  std::map<std::string, std::string, std::less<>> values_;
  std::future<bool> writing_;
  bool changed_ = false, due_ = false, unreadable_ = false;
};

// A file under assets/, by its path without "..", "\" or a leading "/"; empty when refused or missing.
std::optional<std::string> ReadResource(std::string_view path);
std::string DataFolder();  // of the player, by the XDG rules; made when missing

}  // namespace engine
