#include "system/files/folder.h"

#include <gtest/gtest.h>

#include <atomic>
#include <fstream>
#include <optional>
#include <system_error>
#include <thread>

#include "system/files/temporary_folder.h"

namespace vorn {
namespace {

using Names = std::vector<std::string>;

TEST(Folder, TellsAMissingFileFromAnEmptyOne) {
  TemporaryFolder folder;
  EXPECT_EQ(folder.Read("env/MyProfile.bytes"), std::nullopt);
  EXPECT_EQ(folder.Below("env").Names(), Names());

  folder.Write("env/MyProfile.bytes", "");
  EXPECT_EQ(folder.Read("env/MyProfile.bytes"), "");
  EXPECT_TRUE(folder.Has("env/MyProfile.bytes"));
  EXPECT_EQ(folder.Read("env/myprofile.bytes"), std::nullopt);

  folder.Delete("env/MyProfile.bytes");
  folder.Delete("env/MyProfile.bytes");
  EXPECT_FALSE(folder.Has("env/MyProfile.bytes"));
}

TEST(Folder, KeepsTheOldFileWhenWritingFails) {
  TemporaryFolder folder;
  folder.Write("file", "old");
  EXPECT_THROW(folder.Write("file/below", "new"), std::system_error);
  std::filesystem::create_directory(folder.PathOf("taken"));
  EXPECT_THROW(folder.Write("taken", "new"), std::system_error);
  EXPECT_EQ(folder.Read("file"), "old");
  EXPECT_EQ(folder.Names(), Names{"file"});
}

TEST(Folder, ReplacesAFileInOneStep) {
  TemporaryFolder folder;
  const std::string texts[] = {std::string(100'000, 'a') + '\0', std::string(50'000, 'b') + "\r\n"};
  folder.Write("file", texts[0]);
  std::thread writer([&] {
    for (int i = 0; i < 300; ++i) folder.Write("file", texts[i % 2]);
  });
  for (int i = 0; i < 300; ++i) {
    const auto read = folder.Read("file");
    EXPECT_TRUE(read == texts[0] || read == texts[1]);
  }
  writer.join();
}

TEST(TemporaryFolder, EndsWhileSomebodyWritesThere) {
  std::optional<TemporaryFolder> folder(std::in_place);
  const std::filesystem::path path = folder->PathOf("");
  std::atomic<int> files = 0;
  std::jthread writer([&](const std::stop_token& stop) {
    while (!stop.stop_requested()) std::ofstream(path / std::to_string(++files));
  });
  while (files < 100) std::this_thread::yield();
  folder.reset();
  writer = {};
  std::filesystem::remove_all(path);
}

TEST(Folder, RefusesNamesThatLeadOut) {
  TemporaryFolder folder;
  for (const char* name : {"../file", "a/../../file", "/tmp/file"}) {
    EXPECT_THROW(folder.Write(name, "x"), std::system_error) << name;
    EXPECT_THROW(folder.Read(name), std::system_error) << name;
  }
}

}  // namespace
}  // namespace vorn
