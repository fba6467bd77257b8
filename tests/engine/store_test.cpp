#include "engine/store.h"

#include <gtest/gtest.h>
#include <pthread.h>

#include <algorithm>
#include <filesystem>
#include <fstream>

#include "engine/app.h"
#include "engine/guard.h"

namespace engine {
namespace {

namespace fs = std::filesystem;

struct StoreTest : testing::Test {
  StoreTest() { fs::create_directories(folder); }
  ~StoreTest() override { fs::remove_all(folder); }
  void Write(const std::string& text) { std::ofstream(path, std::ios::binary) << text; }
  std::string Read(const std::string& file) {
    std::ifstream in(file, std::ios::binary);
    return {std::istreambuf_iterator<char>(in), {}};
  }
  const fs::path folder = fs::temp_directory_path() / ("jj2-store-" + std::to_string(getpid()));
  const std::string path = folder / "prefs";
};

TEST_F(StoreTest, ReadsBackAnyText) {
  const std::string odd("a\nb\0 3 4\n", 9);
  Store store;
  store.Open(path);
  store.set("empty", "");
  store.set(odd, odd);
  store.set("gone", "x");
  store.remove("gone");
  EXPECT_FALSE(fs::exists(path)) << "not before it is saved";
  EXPECT_TRUE(store.Save());
  Store again;
  again.Open(path);
  EXPECT_EQ(again.values(), store.values());
  EXPECT_EQ(again.get("empty"), "");
  EXPECT_EQ(again.get("gone"), std::nullopt);
}

TEST_F(StoreTest, IsWrittenOnceAFrameAndWhenThePlayerLeaves) {
  App::Launch({.store_path = path, .boot = {}, .sound = false});
  const auto stored = [&] {
    Store now;
    now.Open(path);
    return now.get("level").value_or("");
  };
  const auto ask = [](const char* level) {
    Store::Get().set("level", level);
    Store::Get().SaveSoon();
  };
  ask("1");
  EXPECT_EQ(stored(), "");
  App::Frame(0.01);
  Store::Get().Settle();
  EXPECT_EQ(stored(), "1");
  ask("2");
  App::Pause(true);
  EXPECT_EQ(stored(), "2");
  App::Pause(false), App::Cover(true);
  ask("3");
  App::Pause(true);
  EXPECT_EQ(stored(), "3") << "with what came in under an ad";
  ask("4");
  App::Quit();
  EXPECT_EQ(stored(), "4");
  Store::Get().Open("");
}

// A power cut leaves a file cut short, empty or full of zeroes; an old disk turns single bits.
TEST_F(StoreTest, ADamagedFileCostsNoMoreThanTheLastSave) {
  Store store;
  store.Open(path);
  for (const char* level : {"399", "400"}) {
    store.set("level", level);
    ASSERT_TRUE(store.Save());
  }
  const std::string whole = Read(path), before = Read(path + ".before");
  const auto level = [&](const std::string& file) {
    Write(file);
    store.Open(path);
    return store.get("level").value_or("none");
  };
  for (std::size_t at = 0; at < whole.size(); ++at) {
    std::string broken = whole;
    for (int bit = 0; bit < 8; ++bit) {
      broken[at] = static_cast<char>(whole[at] ^ 1 << bit);
      ASSERT_EQ(level(broken), "399") << at;
    }
    ASSERT_NE(level(whole.substr(0, at)), "none") << at;
    ASSERT_EQ(level(whole.substr(0, at) + std::string(whole.size() - at, '\0')), "399") << at;
  }
  EXPECT_EQ(level(whole.substr(0, whole.find("sum "))), "400") << "as older versions wrote it";

  level("garbage");
  store.set("level", "401");
  ASSERT_TRUE(store.Save());
  EXPECT_EQ(Read(path + ".unreadable"), "garbage");
  EXPECT_EQ(Read(path + ".before"), before) << "a broken file takes no good one's place";
  EXPECT_EQ(level(""), "399");

  store.clear();
  ASSERT_TRUE(store.Save());
  EXPECT_FALSE(fs::exists(path + ".before"));
}

TEST_F(StoreTest, AFolderInAFilesPlaceCostsNoMoreEither) {
  Store store;
  store.Open(path);
  for (const char* level : {"399", "400"}) {
    store.set("level", level);
    ASSERT_TRUE(store.Save());
  }
  fs::remove(path);
  for (const char* name : {"", ".new"}) fs::create_directory(path + name);
  store.Open(path);
  EXPECT_EQ(store.get("level"), "399");
  for (const char* level : {"401", "402"}) {
    store.set("level", level);
    EXPECT_TRUE(store.Save());
    fs::remove(path + ".before");
    fs::create_directory(path + ".before");
  }
  store.Open(path);
  EXPECT_EQ(store.get("level"), "402");
}

// Makes a thread's stack larger than any memory for as long as it lives.
struct NoThreads {
  NoThreads() {
    pthread_getattr_default_np(&normal);
    pthread_attr_t huge = normal;
    pthread_attr_setstacksize(&huge, std::size_t{1} << 50);
    pthread_setattr_default_np(&huge);
  }
  ~NoThreads() { pthread_setattr_default_np(&normal); }
  pthread_attr_t normal;
};

TEST_F(StoreTest, ASaveAskedForDuringASaveFollowsIt) {
  Store store;
  store.Open(path);
  for (const char* level : {"1", "2"}) {
    store.set("level", level);
    store.SaveSoon();
    store.SaveWhenDue();
  }
  store.Settle();
  store.SaveWhenDue();
  store.Settle();
  Store again;
  again.Open(path);
  EXPECT_EQ(again.get("level"), "2");
}

TEST_F(StoreTest, IsNobodyElsesToRead) {
  const fs::path home = fs::path(path).parent_path(), old = home / "jj2/player.before";
  fs::create_directories(home / "jj2");
  std::ofstream(old) << "as an earlier launch left it";
  fs::permissions(old, static_cast<fs::perms>(0644));
  setenv("XDG_DATA_HOME", home.c_str(), 1);
  EXPECT_EQ(fs::status(DataFolder()).permissions(), fs::perms::owner_all);
  const auto mode = [](const fs::path& file) { return static_cast<int>(fs::status(file).permissions()); };
  EXPECT_EQ(mode(old), 0600);
  Store store;
  store.Open(path);
  store.set("level", "1");
  ASSERT_TRUE(store.Save());
  EXPECT_EQ(mode(path), 0600);
}

TEST_F(StoreTest, IsHeldByOneGameAtATime) {
  {
    const SoleUse game(path);
    EXPECT_TRUE(game.granted());
    EXPECT_FALSE(SoleUse(path).granted());
  }
  EXPECT_TRUE(SoleUse(path).granted());
}

TEST_F(StoreTest, TriesAgainUntilItIsWrittenAndReportsOnce) {
  int reports = 0;
  SetFailureSink([&](std::string_view, std::string_view) { ++reports; });
  App::Launch({.store_path = path, .boot = {}, .sound = false});
  const auto play = [](int seconds) {
    for (int i = 0; i < seconds; ++i) App::Frame(1), Store::Get().Settle();
  };
  fs::remove_all(folder);  // nothing can be written there
  testing::internal::CaptureStderr();
  Store::Get().set("level", "7");
  Store::Get().SaveSoon();
  play(30);
  EXPECT_EQ(reports, 1);
  const std::string said = testing::internal::GetCapturedStderr();
  EXPECT_TRUE(said.starts_with("Your progress may be lost: ")) << said;
  EXPECT_EQ(std::ranges::count(said, '\n'), 1) << "once, whoever takes the reports";
  fs::create_directories(folder);
  play(6);
  EXPECT_TRUE(fs::exists(path)) << "nobody asked again";
  {
    const NoThreads none;
    ASSERT_THROW((void)std::async(std::launch::async, [] {}), std::system_error);
    Store::Get().set("level", "8");
    Store::Get().SaveSoon();
    App::Frame(0.01);
  }
  Store saved;
  saved.Open(path);
  EXPECT_EQ(saved.get("level"), "8");
  App::Quit();
  Store::Get().Open("");
  SetFailureSink({});
}

}  // namespace
}  // namespace engine
