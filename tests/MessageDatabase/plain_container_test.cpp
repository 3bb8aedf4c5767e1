#include "MessageDatabase/plain_container.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <memory>

#include "MessageDatabase/compression.h"
#include "MessageDatabase/damage.h"
#include "MessageDatabase/image_codec.h"
#include "MessageDatabase/rc4.h"
#include "MessageDatabase/sample_image.h"
#include "support/foreign_container.h"

namespace edb {
namespace {

std::string Bytes(std::initializer_list<int> bytes) { return {bytes.begin(), bytes.end()}; }

TEST(PlainContainer, KeepsEveryField) {
  for (const FormatVersion version : {FormatVersion{5, 0}, FormatVersion{7, 1}}) {
    const DatabaseImage image = MakeSampleImage(version);
    const auto stored = WritePlainImage(image);
    ASSERT_TRUE(stored);
    const auto reopened = ReadPlainImage(*stored);
    ASSERT_TRUE(reopened);
    EXPECT_TRUE(*reopened == image) << version.major;
    EXPECT_EQ(WritePlainImage(*reopened), stored);
  }
}

TEST(PlainContainer, RefusesWhatTheVersionCantSay) {
  DatabaseImage image = MakeSampleImage({7, 1});
  image.version = {5, 0};
  EXPECT_FALSE(WritePlainImage(image));
}

TEST(PlainContainer, AcceptsKnownVersionsOnly) {
  std::string stored = *WritePlainImage(DatabaseImage());
  const struct {
    int major, minor;
    bool accepted;
  } cases[] = {{5, 0, true}, {5, 9, true}, {7, 2, false}, {8, 0, false}};
  for (const auto& c : cases) {
    stored[4] = static_cast<char>(c.major);
    stored[8] = static_cast<char>(c.minor);
    EXPECT_EQ(ReadPlainImage(stored).has_value(), c.accepted) << c.major << '.' << c.minor;
  }
}

// Versions below 5 hold the body as it is; each knew fewer fields than the next.
TEST(PlainContainer, ReadsOldVersions) {
  const DatabaseImage image = MakeSampleImage({5, 0});
  for (const FormatVersion version : {FormatVersion{2, 0}, {3, 0}, {3, 1}, {4, 0}}) {
    ByteWriter header;
    header(version.major, version.minor);
    const auto reopened = ReadPlainImage("CATD" + header.bytes() + *EncodeImage(image, version));
    ASSERT_TRUE(reopened) << version.major;
    EXPECT_EQ(reopened->Environment(1).messages.size(), image.Environment(1).messages.size());
    EXPECT_EQ(reopened->traces.at(5).format, image.traces.at(5).format);
    EXPECT_EQ(reopened->lids.empty(), version.major < 3);
    EXPECT_EQ(reopened->catalog.compact_ids.empty(), version.major < 4);
  }
}

TEST(PlainContainer, OpensWithItsMakersKey) {
  const std::string key = std::string(200, 'k') + std::string(56, 'y');
  const std::string file = ForeignContainer(MakeSampleImage({5, 0}), key);
  EXPECT_FALSE(ReadPlainImage(file));
  EXPECT_FALSE(SetPayloadKey("too short"));
  EXPECT_TRUE(SetPayloadKey(key));
  EXPECT_TRUE(ReadPlainImage(file));
  EXPECT_TRUE(ReadPlainImage(*WritePlainImage(DatabaseImage()))) << "our own still open";
  EXPECT_TRUE(SetPayloadKey(""));
  EXPECT_FALSE(ReadPlainImage(file));
}

TEST(PlainContainer, SurvivesDamage) {
  int opened = 0;
  const auto open = [&](std::optional<DatabaseImage> image) {
    if (!image) return;
    ++opened;
    DatabaseHandle database;
    database.image = std::move(*image);
    FinishLoading(database);
    Walk(database);
  };
  for (const FormatVersion version : {FormatVersion{5, 0}, FormatVersion{7, 1}}) {
    const DatabaseImage image = MakeSampleImage(version);
    ForEachDamage(*WritePlainImage(image),
                  [&](const std::string& bytes) { open(ReadPlainImage(bytes)); });
    ForEachDamage(*EncodeImage(image, version),
                  [&](const std::string& body) { open(DecodeImage(body, version)); });
  }
  EXPECT_GT(opened, 300);  // most flipped bits only change a value
}

// The notes that go beside the layer-1 traces, as other writers of the form lay them out.
TEST(ImageCodec, PacksCommentsOfTraces) {
  DatabaseImage image;
  CatalogGroup& group = image.catalog.groups.emplace_back();
  group.entries.resize(2);
  group.entries[0].comment = "a";
  const std::string body = *EncodeImage(image, {5, 0});
  ByteWriter expected;
  expected(std::string("@L1TrcMsgComment"));
  EXPECT_THAT(body, testing::HasSubstr(expected.bytes()));
  ByteWriter item;
  item(std::uint32_t{1}, Bytes({1, 'a', 0}), std::int32_t{0});
  EXPECT_THAT(body, testing::HasSubstr(item.bytes()));
  EXPECT_EQ(DecodeImage(body, {5, 0})->catalog.groups[0].entries[0].comment, "a");
}

TEST(ImageCodec, PacksTextsOfAnyLength) {
  for (const std::size_t size : {0, 63, 64, 16383, 16384, 4194303, 4194304}) {
    DatabaseImage image;
    CatalogGroup& group = image.catalog.groups.emplace_back();
    group.entries.resize(1);
    group.entries[0].comment.assign(size, 'c');
    const auto reopened = DecodeImage(*EncodeImage(image, {5, 0}), {5, 0});
    ASSERT_TRUE(reopened) << size;
    EXPECT_EQ(reopened->catalog.groups[0].entries[0].comment.size(), size);
  }
}

TEST(Rc4, MatchesPublishedVectors) {
  const struct {
    const char *key, *text;
    std::string cipher;
  } cases[] = {
      {"Key", "Plaintext", Bytes({0xBB, 0xF3, 0x16, 0xE8, 0xD9, 0x40, 0xAF, 0x0A, 0xD3})},
      {"Wiki", "pedia", Bytes({0x10, 0x21, 0xBF, 0x04, 0x20})},
  };
  for (const auto& c : cases) {
    Rc4State state;
    Rc4SetKey(&state, c.key);
    std::string out = c.text;
    Rc4Process(&state, 3, out.data(), out.data());
    Rc4Crypt(&state, out.data() + 3, out.size() - 3, "", 0, out.data() + 3);
    EXPECT_EQ(out, c.cipher);
  }
}

TEST(Compression, GivesBackExactlyWhatWentIn) {
  const std::string data = std::string(100000, 'a') + "end";
  for (const auto method : {CompressionMethod::kLzma, CompressionMethod::kZlib}) {
    const std::string packed =
        method == CompressionMethod::kLzma ? CompressLzma(data) : CompressZlib(data);
    EXPECT_LT(packed.size(), 1000u);
    EXPECT_EQ(DecompressByMethod(method, packed, data.size()), data);
    EXPECT_FALSE(DecompressByMethod(method, packed, data.size() + 1));
    EXPECT_FALSE(DecompressByMethod(method, packed, data.size() - 1));
    EXPECT_FALSE(DecompressByMethod(method, packed.substr(0, 20), data.size()));
    EXPECT_FALSE(DecompressByMethod(method, packed, 0xFFFFFFFF));
  }
  EXPECT_FALSE(DecompressByMethod(CompressionMethod::kStored, data, data.size()));
}

}  // namespace
}  // namespace edb
