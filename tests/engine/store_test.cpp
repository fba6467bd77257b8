#include "engine/store.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "engine/app.h"
#include "engine/device.h"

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
  ask("3");
  App::Quit();
  EXPECT_EQ(stored(), "3");
  Store::Get().Open("");
}

TEST_F(StoreTest, AnUnreadableFileIsKeptAside) {
  Store store;
  store.Open(path);
  store.set("level", "400");
  store.Save();
  const std::string whole = Read(path);
  for (const std::string& broken :
       {whole.substr(0, whole.size() - 3), whole + "x", std::string("garbage"), std::string()}) {
    Write(broken);
    store.Open(path);
    EXPECT_TRUE(store.unreadable());
    EXPECT_FALSE(store.has("level"));
    store.set("level", "1");
    EXPECT_TRUE(store.Save());
  }
  EXPECT_EQ(Read(path + ".unreadable"), whole.substr(0, whole.size() - 3));
  EXPECT_EQ(Read(path + ".unreadable-3"), "garbage");
}

TEST(Links, OnlyHarmlessSchemesOpen) {
  for (const char* url : {"file:///etc/passwd", "javascript:alert(1)", "https", "", "xhttps://a"})
    EXPECT_FALSE(OpenLink(url));
  EXPECT_EQ(TakeOpenedLink(), "");
  EXPECT_TRUE(OpenLink("HTTPS://tarnwick.example"));
  EXPECT_EQ(TakeOpenedLink(), "HTTPS://tarnwick.example");
}

}  // namespace
}  // namespace engine
