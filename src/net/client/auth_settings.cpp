#include "net/client/auth_settings.h"

namespace vorn {
namespace {

constexpr std::string_view kPelnoKey = "pelno";
constexpr std::string_view kClideKey = "clide";
constexpr std::string_view kUsernameKey = "username";

}  // namespace

std::string AuthSettings::Pelno() const {
  return prefs_.Get(kPelnoKey, "");
}

void AuthSettings::SetPelno(const std::string& pelno) {
  prefs_.Set(kPelnoKey, pelno);
}

std::string AuthSettings::Clide() const {
  return prefs_.Get(kClideKey, "");
}

std::string AuthSettings::Username() const {
  return prefs_.Get(kUsernameKey, "");
}

void AuthSettings::SetUsername(const std::string& username) {
  if (username == Username()) return;
  prefs_.Set(kUsernameKey, username);
  prefs_.Set(kPelnoKey, "");
  prefs_.Set(kClideKey, "");
}

void AuthSettings::Update(const std::string& pelno, const std::string& clide) {
  prefs_.Set(kPelnoKey, pelno);
  prefs_.Set(kClideKey, clide);
  Save();
}

void AuthSettings::Clear() {
  SetUsername("");
  SetPelno("");
  Save();
}

}  // namespace vorn
