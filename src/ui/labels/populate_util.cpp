#include "ui/labels/populate_util.h"

#include <utility>

#include "config/access/config.h"
#include "config/language/translation.h"
#include "content/loading/load_into.h"
#include "engine/widgets/sprites/sprite.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "foundation/time/time_span_text.h"
#include "model/alliance/alliance_roles.h"

namespace vorn::PopulateUtil {

void Populate(Label* label, std::string text) {
  if (label) label->SetText(std::move(text));
}

void Populate(Label* label, const langconfig::Translation* translation) {
  if (label) label->SetText(Lang::Tran(translation));
}

void Populate(Label* label, int64_t number) {
  if (label) label->SetText(AddCommasToNumber(number));
}

void Populate(Label* label, TimeSpan span) {
  if (label) label->SetText(CreateFriendlyTimeSpanString(span, ""));
}

void Tran(Label* label, std::string_view key, std::optional<std::string_view> fallback) {
  if (label) label->SetText(Lang::Tran(key, Replacements(), fallback));
}

void PopulateAlliance(Label* label, std::string_view roleId, int32_t castleLevel) {
  if (!label) return;
  const std::string level = Lang::Tran("levelNum", {{"level", std::to_string(castleLevel)}});
  const std::string role = GetLocalisedRoleSingular(Config::Shared(), roleId, /*female=*/false);
  label->SetText(
      Lang::Tran("level-and-role", {{"RoleName", role}, {"Level", level}}, "[Level] [RoleName]"));
}

void Activate(Label* label, std::string text) {
  if (!label) return;
  label->Object().SetActive(!text.empty());
  if (!text.empty()) label->SetText(std::move(text));
}

void Activate(Sprite* sprite, std::string assetId) {
  if (!sprite) return;
  sprite->Object().SetActive(!assetId.empty());
  LoadInto(sprite, std::move(assetId));
}

}  // namespace vorn::PopulateUtil
