#include "platform/stand_in.h"

#include <fmt/format.h>

#include <fstream>
#include <nlohmann/json.hpp>
#include <random>
#include <system_error>

#include "foundation/logging/logger.h"
#include "session/client.h"

namespace vorn {
namespace {

constexpr uintmax_t kMaxBytesOfLines = 8 << 20;  // then the file becomes NAME.old

// The parameters are taken by value because the routine outlives the call that starts it;
// references would dangle after the wait.
FrameRoutine AnswerLater(std::function<void(bool)> answer, bool succeeded, float delaySeconds) {
  co_await RealSeconds(delaySeconds);
  answer(succeeded);
}

// Gives false, so that a caller can log and report its failure in one expression.
bool WarnOfFile(const std::filesystem::path& file, std::string_view problem) {
  Logger::WarnCh(LogChannels::Plugins, "A stand-in can't use", file.string(), problem);
  return false;
}

}  // namespace

bool StandIn::IsLocalEnvironment() {
  return AppConfig::Instance().Environment() == "local";
}

StandIn::StandIn(std::string fileName)
    : folder_(Client::Instance().machine.persistentData.Below("stand_ins")),
      fileName_(std::move(fileName)),
      routines_(Client::Instance().machine.routines) {}

void StandIn::Answer(std::function<void(bool)> answer) {
  // Before TakeFailure, so a request that is never answered uses up none of the ordered failures.
  if (faults.silent) return;
  routines_.Start(AnswerLater(std::move(answer), !TakeFailure(), faults.delaySeconds));
}

bool StandIn::TakeFailure() {
  if (faults.failures <= 0) return false;
  --faults.failures;
  return true;
}

nlohmann::json StandIn::Load() const {
  try {
    // A file that isn't there reads as "{}", which is an empty state and no reason for a warning.
    nlohmann::json state = nlohmann::json::parse(folder_.Read(fileName_).value_or("{}"));
    if (state.is_object()) return state;
    WarnOfFile(File(), "which holds no object");
  } catch (const nlohmann::json::exception&) {
    WarnOfFile(File(), "which is damaged");  // the parser's message would quote it
  } catch (const std::system_error& error) {
    WarnOfFile(File(), error.what());
  }
  Folder(folder_).SetAside(fileName_);
  return nlohmann::json::object();
}

bool StandIn::Save(const nlohmann::json& state) {
  try {
    // With `replace`, text that isn't valid UTF-8 is written with substitute characters; by
    // default dump would throw.
    folder_.Write(fileName_, state.dump(2, ' ', false, nlohmann::json::error_handler_t::replace));
    return true;
  } catch (const std::system_error& error) {
    return WarnOfFile(File(), error.what());
  }
}

bool StandIn::Append(const std::string& lines) {
  namespace fs = std::filesystem;
  std::error_code ignored;  // the writing tells
  fs::create_directories(File().parent_path(), ignored);
  // The size is taken before the writing, so the file may pass the limit by what one call appends.
  // file_size gives the largest number on an error, hence the check for a regular file first.
  if (fs::is_regular_file(File(), ignored) && fs::file_size(File(), ignored) > kMaxBytesOfLines) {
    fs::rename(File(), File() += ".old", ignored);
  }
  std::ofstream file(File(), std::ios::app | std::ios::binary);
  return (file << lines).flush().good() || WarnOfFile(File(), "for writing");
}

std::string StandIn::Line(const nlohmann::json& record) {
  // The indent of -1 keeps the record on one line, and line breaks within its texts are escaped.
  return record.dump(-1, ' ', false, nlohmann::json::error_handler_t::replace) + '\n';
}

std::string StandIn::RandomId() {
  std::random_device chance;
  // Four numbers of 32 bits, each padded to 8 digits, make 32 hex digits.
  return fmt::format("{:08x}{:08x}{:08x}{:08x}", chance(), chance(), chance(), chance());
}

std::string StandIn::LastingId(const std::string& member) {
  nlohmann::json state = Load();
  std::string id = TextOf(state, member);
  if (!id.empty()) return id;
  state[member] = id = RandomId();
  Save(state);
  return id;
}

std::string StandIn::TextOf(const nlohmann::json& object, const std::string& member) {
  const auto found = object.find(member);
  // In a value that is no object, find gives end(), so any JSON value may be passed.
  return found != object.end() && found->is_string() ? found->get<std::string>() : std::string();
}

}  // namespace vorn
