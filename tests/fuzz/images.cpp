// Images that are more than their content: sparse, signed, enciphered ones, and the main code.
#include "BurnkitLib/images/dl_handle.h"
#include "BurnkitLib/images/enciphered_image.h"
#include "BurnkitLib/images/unsparse.h"
#include "BurnkitLib/scoped_settings.h"
#include "BurnkitLib/security/image_authentication.h"
#include "BurnkitLib/security/image_key.h"
#include "fuzz/flash_log.h"
#include "fuzz/harness.h"
#include "simulator/chip/files.h"
#include "simulator/chip/secure_files.h"
#include "simulator/chip/target.h"
#include "support/scratch_folder.h"

using namespace burnkit;

namespace {

// Finds every signature right, so that what lies behind it is read too.
class Credulous : public Auth_Wrapper {
 public:
  void Auth_Init_Key(std::span<const uint8_t>, std::span<const uint8_t>) override {}
  int Auth_Hash(std::span<const uint8_t>, std::span<uint8_t>) override { return 0; }
  int Auth_Verify(std::span<const uint8_t>, std::span<const uint8_t>) override { return 0; }
};

// A cut anywhere changes nothing.
void Expand(std::span<const uint8_t> image) {
  Unsparse whole, halves;
  whole.Feed(image);
  const auto middle = image.size() / 2;
  halves.Feed(image.first(middle));
  halves.Feed(image.subspan(middle));
  if (whole.expanded_size() != halves.expanded_size() || whole.sum() != halves.sum()) abort();
}

}  // namespace

int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  SetFlashLogFor(size);
  static const ScopedSettings settings(std::string(simulator::chip::kTargetSettings) +
                                       "ImageKey=" + simulator::chip::kImageKey);
  static const ScratchFolder folder;
  Expand({data, size});

  FileLoadUnit image;
  image.LoadBuf({data, size});
  WithoutSecurityData(image);
  lib_extra_img_check(image);
  lib_sec_unlock_secro_check(image);
  bool was_encrypted = false;
  ImageKey(nullptr).DecryptImage(&image, &was_encrypted);
  Credulous auth;
  SecurityInfo info;
  Secure_USB_Authenticate_Image(auth, &image, &info);

  // As the main code of a layout.
  DL_HANDLE dl;
  dl.m_rom_list.resize(2);
  dl.m_rom_list[0].m_name = "ROM";
  dl.m_rom_list[0].m_is_download = true;
  if (dl.Rom_Load(0, folder.Write("image", TextOf(data, size)).c_str()) != S_DONE) return 0;
  GetRomFileRealLen(dl.m_rom_list[0]);
  ROM_INFO rom{};
  dl.Rom_GetInfo(0, &rom);
  dl.IsReady(&rom, false);
  return 0;
}

std::vector<std::string> Seeds() {
  using namespace simulator::chip;
  const std::string content = Image(100);
  SparseImage sparse{.chunks = {{SparseImage::kData, 1, Image(64)},
                                {SparseImage::kFill, 3, "fill"},
                                {SparseImage::kGap, 2}},
                     .block_size = 64};
  std::vector<std::string> seeds{sparse.Bytes(), sparse.Bytes().substr(0, 90)};
  sparse.is_aligned = true;
  seeds.push_back(sparse.Bytes());
  for (const int version : {1, 2, 3, 4}) {
    const std::string image = Signing{.version = version}.Bytes(content);
    seeds.push_back(image);
    seeds.push_back(Enciphering{.engine = version % 2u, .offset = 64}.Bytes(image));
  }
  seeds.push_back(
      Signing{.version = 3, .for_fastboot = true, .sparse_data = "data"}.Bytes(content));
  for (const auto form :
       {MainCode::kBareTexts, MainCode::kOld, MainCode::kOldWithLength, MainCode::kNew}) {
    const MainCode code{.form = form, .flags = 1, .security_version = 1};
    seeds.push_back(code.Code() + code.Tail());
  }
  return seeds;
}
