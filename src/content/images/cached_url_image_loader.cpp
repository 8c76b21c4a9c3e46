/*
 * Keeps web pictures as files named after their addresses, and turns these files into textures.
 * Requests join one queue, which a single routine works off: it downloads, lets a worker check and
 * write the bytes, then calls back. Whether a picture is loaded is asked of the folder each time,
 * so the file itself is the only record of success. Textures are decoded from the file, and
 * LoadTexture also shares them through the pool.
 */
#include "content/images/cached_url_image_loader.h"

#include <algorithm>
#include <filesystem>
#include <stdexcept>
#include <system_error>

#include "engine/assets/decoder.h"
#include "engine/drawing/textures/image_file.h"
#include "engine/scene/scene.h"
#include "foundation/logging/logger.h"
#include "foundation/text/utf8.h"
#include "net/client_process.h"
#include "system/machine.h"
#include "system/network/http_download.h"
#include "system/text/char_utils.h"

namespace vorn {
namespace {

// GetFileName keeps dots, so an address could come out as one of these, which mean the folder
// itself or its parent.
bool NamesAFile(std::string_view fileName) {
  return !fileName.empty() && fileName != "." && fileName != "..";
}

// A picture that is larger than any screen shows is made smaller. Throws also for a huge one, since
// a small file can hold one that takes hundreds of megabytes.
Image DecodeWebPicture(std::string_view bytes) {
  constexpr int kMaxSide = 2048, kMaxSideInFile = 4096;  // [pixels]
  const ImageHeader header = ReadImageHeader(bytes);
  // Judged by the header, before any memory is spent on the pixels. A side of 4096 passes and is
  // halved once to 2048; one of 4097 is refused.
  if (std::max(header.width, header.height) > kMaxSideInFile) {
    throw std::runtime_error("the picture is too large");
  }
  Image picture = DecodeImage(bytes);
  while (std::max(picture.width, picture.height) > kMaxSide) picture = picture.Halved();
  return picture;
}

// `take` gives the pixels, or throws.
std::unique_ptr<Texture> WebTextureOf(const std::string& url, const std::function<Image()>& take) {
  constexpr int32_t kUnreadableImageError = 26;
  try {
    // The pixels are taken inside the try, so that a decoding error, even one that a future
    // carried over from a worker, is logged and gives null.
    auto texture = std::make_unique<Texture>(take());
    texture->SetName(url);
    return texture;
  } catch (const std::exception& exception) {
    Logger::ErrorCh(LogChannels::Asset, kUnreadableImageError,
                    "Error loading cached image: ", exception);
    return nullptr;
  }
}

}  // namespace

CachedURLImageLoader::CachedURLImageLoader() : routines_(Scene::Current().Routines()) {}

void CachedURLImageLoader::Connect(ClientProcess& process) {
  process_ = &process;
  folder_ = process.machine.persistentData.Below("imgs");
}

// ---- The files ----

std::string CachedURLImageLoader::GetFileName(std::string_view url) {
  constexpr size_t kMaxLength = 128;
  std::u32string kept;
  for (size_t position = 0; position < url.size();) {
    const char32_t character = NextCodePoint(url, position);
    if (IsWordCharacter(character) || character == '.' || character == '-') kept += character;
  }
  // Cut while these are still code points, so no UTF-8 sequence is split. The limit counts
  // characters, and the name may have more bytes.
  if (kept.size() > kMaxLength) kept.erase(0, kept.size() - kMaxLength);
  std::string name;
  for (const char32_t character : kept) AppendUtf8(name, character);
  return name;
}

bool CachedURLImageLoader::IsLoaded(std::string_view url) const {
  const std::string name = GetFileName(url);
  // With an error code, a missing or unreachable file gives false rather than an exception.
  std::error_code absent;
  return folder_ && NamesAFile(name) &&
         std::filesystem::is_regular_file(folder_->PathOf(name), absent);
}

void CachedURLImageLoader::DeleteAllCachedImages() {
  if (folder_) std::filesystem::remove_all(folder_->PathOf(""));
}

// ---- Downloads ----

void CachedURLImageLoader::Load(std::string url, OnLoaded onLoaded) {
  if (IsLoaded(url)) {
    if (onLoaded) onLoaded(url);
  } else if (!url.empty()) {
    // An empty address is dropped without a call of onLoaded.
    Enqueue({std::move(url), std::move(onLoaded)});
  }
}

FrameRoutine CachedURLImageLoader::LoadTask(std::string url) {
  if (url.empty() || IsLoaded(url)) co_return;
  // The queue holds the only lasting reference to the item, so the weak one expires when the item
  // is popped, whether it succeeded or not.
  for (const auto item = Enqueue({url}); !item.expired();) co_await NextFrame();
}

std::weak_ptr<const CachedURLImageLoader::Queued> CachedURLImageLoader::Enqueue(Queued item) {
  queue_.push_back(std::make_shared<Queued>(std::move(item)));
  // One routine at a time. Items added while it runs, also from a callback, are reached by its
  // loop.
  if (!working_.IsRunning()) working_ = routines_.Start(WorkOffQueue());
  return queue_.back();
}

FrameRoutine CachedURLImageLoader::WorkOffQueue() {
  for (; !queue_.empty(); queue_.pop_front()) {
    // Waiting first keeps the item in the queue until Enqueue has returned its reference to it.
    co_await NextFrame();
    const Queued& item = *queue_.front();
    try {
      // An address that was queued twice is downloaded once: the second item finds the file and
      // goes straight to its callback.
      if (!IsLoaded(item.url) && !refused_.contains(item.url)) co_await Download(item.url);
      if (IsLoaded(item.url) && item.onLoaded) item.onLoaded(item.url);
    } catch (const std::exception& exception) {
      // Only for what throws, such as bytes that don't decode. A download that brings nothing
      // returns normally, and a later request tries it again.
      refused_.insert(item.url);
      Logger::WarnCh(LogChannels::Asset, "Writing stream failed. ", item.url, " ", exception);
    }
  }
}

FrameRoutine CachedURLImageLoader::Download(std::string url) {
  Logger::InfoCh(LogChannels::Asset, "Load Cached Image: ", url);
  const std::string name = GetFileName(url);
  std::string bytes, error;
  // Otherwise the bytes stay empty, and it ends as a failed download does.
  if (process_ && NamesAFile(name)) {
    HttpDownload download(process_->machine.downloads, url, {.trustsSystemToo = true},
                          process_->NetworkConfig().trustStore);
    while (!download.IsDone()) co_await NextFrame();
    bytes = download.TakeBody();
    error = download.Error();
  }
  if (bytes.empty()) {
    Logger::WarnCh(LogChannels::Asset, "Failed to download cached image at url: ", url, error);
    co_return;
  }

  Job<void> writing(process_->machine.threadPool,
                    [folder = *folder_, name, bytes = std::move(bytes)]() mutable {
                      DecodeWebPicture(bytes);  // only what can be shown is kept
                      folder.Write(name, bytes);
                    });
  while (!writing.IsDone()) co_await NextFrame();
  writing.Take();
  Logger::InfoCh(LogChannels::Asset, "Loaded CachedImage: ", url, " @ ", folder_->PathOf(name));
}

// ---- Textures ----

std::function<Image()> CachedURLImageLoader::ReadingOf(std::string_view url) const {
  // Needs the folder, so callers check IsLoaded first. What is returned holds its own copy of
  // folder and name, and can run on a worker.
  const std::string name = GetFileName(url);
  Logger::LogCh(LogChannels::Asset, "Get Cached Image Texture: ", folder_->PathOf(name));
  Logger::LogCh(LogChannels::Asset, "No texture cache: ", url);
  return [folder = *folder_, name]() mutable {
    try {
      return DecodeWebPicture(folder.ReadRequired(name));
    } catch (...) {
      folder.Delete(name);  // it was damaged on its way, and is to be had again
      throw;
    }
  };
}

std::unique_ptr<Texture> CachedURLImageLoader::GetTexture(const std::string& url) const {
  return IsLoaded(url) ? WebTextureOf(url, ReadingOf(url)) : nullptr;
}

FrameRoutine CachedURLImageLoader::LoadTexture(std::string url, bool forceLoad, Retained& texture) {
  Turns::Turn turn;
  // Requests for the same address take turns. The pool is searched only after the wait, so the
  // second one finds what the first has made instead of decoding it again.
  co_await decoding_.Take(url, turn);
  if (!forceLoad) texture = Retained::Find(url);
  // With forceLoad the caller must hand in an empty `texture`, or nothing is loaded.
  if (texture) co_return;
  co_await LoadTask(url);
  if (!IsLoaded(url)) co_return;

  // Only the pixels are decoded there; the texture is made back in this routine.
  std::future<Image> pixels = Service<Decoder>().Start(ReadingOf(url));
  co_await Service<Decoder>().Finish();
  if (auto made = WebTextureOf(url, [&] { return pixels.get(); })) {
    texture = Retained::Add(url, std::move(made));
  }
}

}  // namespace vorn
