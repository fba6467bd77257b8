#pragma once
#include <functional>
#include <future>
#include <map>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// Text under text keys. Writes stay in memory until saved. A save is on the disk before it takes the place of the last
// one, which is kept beside it and opened when the newer is broken. Absent differs from empty.
class Store {
 public:
  static Store& Get();  // the player's

  void Open(const std::string& path);  // "" keeps all in memory
  std::optional<std::string> get(std::string_view key) const;
  std::optional<std::string> before(std::string_view key) const;  // in the copy kept
  void set(std::string_view key, std::string_view value);
  bool has(std::string_view key) const;
  void remove(std::string_view key);
  void clear();  // the kept copy too, once that is saved
  // Now; false when it could not be written, which is then tried again every few seconds. Cheap when nothing changed.
  bool Save();
  // At the end of this frame, once for all who ask, and beside the game: a slow disk holds up no frame.
  void SaveSoon() { due_ = true; }
  void SaveWhenDue();
  void Settle();  // until what is being written is on the disk
  const std::map<std::string, std::string, std::less<>>& values() const { return values_; }

 private:
  std::function<std::string()> Writing() const;  // writes what is stored now, and answers what went wrong
  void Written(std::string trouble);

  std::string path_, trouble_;
  std::map<std::string, std::string, std::less<>> values_;
  std::future<std::string> writing_;
  double rest_until_ = 0;  // after a save that failed
  bool changed_ = false, due_ = false, reported_ = false;
  bool damaged_ = false;  // the file that stands can't be read: it is put aside, and replaces no good copy
  bool cleared_ = false;  // no copy of what was before may stay
};

// A file under assets/, by its path without "..", "\" or a leading "/"; empty when refused or missing.
std::optional<std::string> ReadResource(std::string_view path);
std::string DataFolder();  // of the player, by the XDG rules; made when missing

// A file that one game holds at a time, until this or the process ends: two would overwrite each other's saves.
class SoleUse {
 public:
  explicit SoleUse(const std::string& path);
  SoleUse(const SoleUse&) = delete;
  ~SoleUse();
  bool granted() const { return granted_; }

 private:
  int file_;
  bool granted_;
};

}  // namespace engine
