/*
 * Holds the start-up back until the storage permission is given, then looks for the main expansion
 * file and downloads it if it is absent. The steps are routines awaited one after another, so no
 * download begins before the permission loop has ended. Errors of the download and of the disk
 * meet in `obbError_`, which Load() reads to choose between a restart and an early end.
 */
#include "platform/device/obb_set_up.h"

#include <system_error>

#include "config/environment/app_config.h"
#include "config/language/baked_text.h"
#include "engine/scene/scene.h"
#include "foundation/logging/logger.h"
#include "net/client_process.h"
#include "platform/application.h"
#include "platform/device/native_requests.h"
#include "system/machine.h"
#include "system/network/http_download.h"

namespace vorn {
namespace {

// A slow line may take its time, as long as it doesn't fall silent.
constexpr HttpLimits kObbLimits{.timeout = std::chrono::hours(6), .maxBytes = size_t{2} << 30};

}  // namespace

FrameRoutine ObbSetUp::GetOBB() {
  Logger::Info("OBBPath is", process_.app.obbPath);
  co_await DoPermissionCheck();
  if (CheckForObbOnStart()) co_await Load();
}

FrameRoutine ObbSetUp::DoPermissionCheck() {
  using AndroidDialogPopup::Button;
  const NativeDialog dialog{bakedText_.GetBakedText("obb-permission-title"),
                            bakedText_.GetBakedText("obb-permission-message"),
                            bakedText_.GetBakedText("obb-retry-permission"),
                            bakedText_.GetBakedText("obb-quit-permission")};
  // The loop has no step of its own: `permitted` changes only through the argument of
  // RequestPermissions(), so a refusal brings the dialog back. With the permission already held,
  // no dialog appears.
  for (bool permitted = AndroidPermissionsChecker::HasPermissions(activity_); !permitted;) {
    Button pressed{};
    co_await AndroidDialogPopup::ShowTwoButtonDialog(activity_, dialog, pressed);
    if (pressed == Button::Second) {
      Service<Application>().quit();
      for (;;) co_await NextFrame();  // nothing more may begin in the program's last frames
    }
    co_await AndroidPermissionsChecker::RequestPermissions(
        activity_, AndroidPermissionsChecker::GetStoragePermissions(), permitted);
  }
}

bool ObbSetUp::CheckForObbOnStart() const {
  // An empty path means there is nowhere to download from, so an absent file isn't even looked
  // for.
  if (process_.app.obbPath.empty()) return false;
  const std::string file = activity_.MainExpansionFileName();
  Logger::Info("Main path:", activity_.ExpansionFolder().PathOf(file).string());
  return !activity_.ExpansionFolder().Has(file);
}

FrameRoutine ObbSetUp::Load() {
  HttpDownload download(process_.machine.downloads, process_.app.obbPath, kObbLimits,
                        process_.NetworkConfig().trustStore);
  while (!download.IsDone()) co_await Seconds(0.2f);
  obbError_ = download.Error();
  // Save() runs only after a download without error and may set `obbError_` itself, hence the
  // second test of the same field.
  if (obbError_.empty()) Save(download.TakeBody());
  if (!obbError_.empty()) {
    Logger::Warn("www load obb error:", obbError_);
    co_return;  // a new start would only ask again at once
  }

  co_await Seconds(1);
  activity_.StartRestarter();
  co_await Seconds(1);
}

void ObbSetUp::Save(const std::string& bytes) {
  // A download can end without an error and still bring nothing. Counting that as an error keeps
  // an empty file from being written and the restart from following.
  if (bytes.empty()) {
    obbError_ = "load obb: Bytes were null";
    return;
  }
  Folder folder = activity_.ExpansionFolder();
  Logger::Info("Download complete, want to save to", folder.PathOf("").string());
  try {
    folder.Write(activity_.MainExpansionFileName(), bytes);
  } catch (const std::system_error& error) {
    // A write that throws becomes a text here, so Load() handles it like a failed download and the
    // exception doesn't leave the routine.
    obbError_ = error.what();
  }
}

}  // namespace vorn
