#include "CommonUtility/io_streams.h"

#include <gtest/gtest.h>

#include <array>
#include <memory>

#include "support/scratch_folder.h"

namespace {

using VELK_IO_BASE::IO_BUFFER;
using VELK_IO_BASE::IO_FILE;

std::string Read(VELK_IO_BASE::IO_Base* stream, std::size_t size) {
  std::string bytes(size, '\0');
  std::size_t read;
  if (!stream->Read(bytes, &read)) return "failed";
  return bytes.substr(0, read);
}

TEST(IoStreamsTest, ReadFilesAndMemoryAlike) {
  const ScratchFolder folder;
  const std::string content = "0123456789";
  ASSERT_TRUE(sys::ReplaceFile(folder / "file", content));
  IO_FILE file(folder / "file", "rb");
  IO_BUFFER buffer(content.data(), content.size());
  for (VELK_IO_BASE::IO_Base* stream :
       {static_cast<VELK_IO_BASE::IO_Base*>(&file), static_cast<VELK_IO_BASE::IO_Base*>(&buffer)}) {
    ASSERT_TRUE(stream->IsOK());
    EXPECT_EQ(stream->GetLength(), 10u);
    EXPECT_TRUE(stream->Seek(4));
    EXPECT_EQ(Read(stream, 3), "456");
    EXPECT_FALSE(stream->IsEnd());
    EXPECT_EQ(Read(stream, 16), "789");
    EXPECT_TRUE(stream->IsEnd());
    EXPECT_EQ(Read(stream, 16), "failed");
    std::uint64_t offset;
    EXPECT_TRUE(stream->Tell(&offset));
    EXPECT_EQ(offset, 10u);
    EXPECT_TRUE(stream->Seek(10));
    std::size_t written;
    EXPECT_FALSE(stream->Write("x", &written));
  }
  EXPECT_FALSE(buffer.Seek(11));
}

TEST(IoStreamsTest, WriteWhatFits) {
  std::array<char, 10> memory{};
  IO_BUFFER buffer(memory.data(), memory.size());
  std::size_t written;
  EXPECT_TRUE(buffer.Write("0123456", &written));
  EXPECT_TRUE(buffer.Write("789abc", &written));
  EXPECT_EQ(written, 3u);
  EXPECT_FALSE(buffer.Write("d", &written));
  EXPECT_EQ(std::string(memory.data(), memory.size()), "0123456789");

  IO_FILE full("/dev/full", "wb");
  ASSERT_TRUE(full.IsOK());
  EXPECT_FALSE(full.Write("x", &written));
}

TEST(IoStreamsTest, PrintTexts) {
  std::string memory(2050, '.');
  IO_BUFFER buffer(memory.data(), memory.size());
  EXPECT_TRUE(buffer.Printf("%d", 7));
  EXPECT_TRUE(buffer.Printf("%s", std::string(3000, 'x').c_str()));
  EXPECT_FALSE(buffer.Printf("abc"));
  EXPECT_EQ(memory, "7" + std::string(2047, 'x') + "ab");
}

TEST(IoStreamsTest, AreNotOkWithoutContent) {
  const ScratchFolder folder;
  ASSERT_TRUE(sys::ReplaceFile(folder / "empty", ""));
  EXPECT_FALSE(IO_FILE(folder / "empty", "rb").IsOK());
  EXPECT_FALSE(IO_FILE(folder / "missing", "rb").IsOK());
  IO_FILE nowhere(folder / "no/such", "wb");
  EXPECT_FALSE(nowhere.IsOK());
  EXPECT_EQ(Read(&nowhere, 1), "failed");
  IO_BUFFER buffer(static_cast<char*>(nullptr), 1);
  std::uint64_t offset;
  EXPECT_FALSE(buffer.IsOK());
  EXPECT_FALSE(buffer.Seek(0));
  EXPECT_FALSE(buffer.Tell(&offset));
  EXPECT_EQ(Read(&buffer, 1), "failed");
}

}  // namespace
