/*
 * Finds a constant by name in the field table of its record type, writes its value as text and
 * compares it with the wanted text. Both are trimmed and put in lower case first, so letter case
 * and outer blanks do not count. Either the whole text must match or, for tags, one of its words.
 * An unknown name or a field without a text form gives false.
 */
#include "model/requirements/global_predicate.h"

#include <algorithm>
#include <optional>
#include <string>

#include "config/game_data.h"
#include "foundation/logging/log_part.h"
#include "foundation/text/letter_case.h"
#include "foundation/text/split.h"
#include "model/context/model_context.h"
#include "model/profile/player_profile.h"

namespace vorn {
namespace {

// A constant as people write it; nothing for one that is made of several values.
std::optional<std::string> GetText(const config::Globals& globals, const veskel::Field& field) {
  // The offset counts bytes, hence the cast to char. Each read below relies on the form to tell
  // the C++ type that lies at this address.
  const void* const value = reinterpret_cast<const char*>(&globals) + field.offset;
  const auto write = [value]<class T>(T) {
    CharArray text;
    WritePart(text, *static_cast<const T*>(value));
    return std::string(text.View());
  };
  // The form alone does not reveal that a field holds several values, so this check must come
  // before any read.
  if (field.Is(veskel::Field::Repeated)) return {};
  switch (field.form) {
    case veskel::Form::Int32:
    case veskel::Form::SInt32:
      return write(int32_t());
    case veskel::Form::UInt32:
      return write(uint32_t());
    case veskel::Form::Int64:
    case veskel::Form::SInt64:
      return write(int64_t());
    case veskel::Form::UInt64:
      return write(uint64_t());
    case veskel::Form::Bool:
      return write(bool());
    case veskel::Form::Float:
      return write(float());
    case veskel::Form::Double:
      return write(double());
    case veskel::Form::String:
      return *static_cast<const std::string*>(value);
    case veskel::Form::Enum:
      return std::string(field.enumType->NameOf(*static_cast<const uint32_t*>(value)));
    case veskel::Form::Bytes:
    case veskel::Form::Record:
    case veskel::Form::Base:
      break;
  }
  return {};
}

bool HasWord(std::string_view text, std::string_view word) {
  constexpr std::string_view kBlanks = " \t\r\n\v\f";
  // Compares one word per round: in "red blue" the search for "blue" fails on "red", then
  // succeeds. The test at the end lets an empty text match an empty word.
  do {
    const size_t end = std::min(text.find_first_of(kBlanks), text.size());
    if (text.substr(0, end) == word) return true;
    text = Trim(text.substr(end));
  } while (!text.empty());
  return false;
}

}  // namespace

bool GlobalPredicate::Evaluate(const RequirementContext& context) const {
  const veskel::Field* field = config::Globals::kType.FindField(Record().globalName);
  if (!field) return false;
  const auto text = GetText(context.profile.Context().Data().Globals(), *field);
  if (!text) return false;
  const std::string value = ToLower(Trim(*text));
  const std::string wanted = ToLower(Trim(Record().requiredValue));
  return Record().containsAsTag ? HasWord(value, wanted) : value == wanted;
}

}  // namespace vorn
