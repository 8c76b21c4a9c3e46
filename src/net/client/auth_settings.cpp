/*
 * Reads and writes the login identity through scoped preferences, where a missing value reads as
 * empty or 0. The stored player id ties the rest together: the news time counts for that player
 * alone.
 */
#include "net/client/auth_settings.h"

namespace vorn {
namespace {

constexpr std::string_view kPelnoKey = "pelno";
constexpr std::string_view kClideKey = "clide";
constexpr std::string_view kUsernameKey = "username";
constexpr std::string_view kNewsHeardTimeKey = "toldTime";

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
  // Setting the same name again must not cost the player his token.
  if (username == Username()) return;
  prefs_.Set(kUsernameKey, username);
  prefs_.Set(kPelnoKey, "");
  prefs_.Set(kClideKey, "");
}

int64_t AuthSettings::NewsHeardTime() const {
  return prefs_.Get(kNewsHeardTimeKey, int64_t{0});
}

void AuthSettings::SetNewsHeardTime(std::string_view clide, int64_t time) {
  if (clide != Clide()) return;
  prefs_.Set(kNewsHeardTimeKey, time);
  Save();
}

void AuthSettings::Update(const std::string& pelno, const std::string& clide) {
  // Has to come before the new id is stored, or the comparison would find no change.
  if (clide != Clide()) prefs_.Set(kNewsHeardTimeKey, int64_t{0});
  prefs_.Set(kPelnoKey, pelno);
  prefs_.Set(kClideKey, clide);
  Save();
}

void AuthSettings::Clear() {
  SetUsername("");
  // Without a stored username the call above returns early, so the token is emptied here.
  SetPelno("");
  Save();
}

}  // namespace vorn
