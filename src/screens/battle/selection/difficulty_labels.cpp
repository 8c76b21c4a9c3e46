#include "screens/battle/selection/difficulty_labels.h"

#include "config/operations/cms_converter.h"
#include "engine/widgets/text/label.h"
#include "foundation/math/rounding.h"
#include "model/progress/battle_zone_utils.h"
#include "records/config/combat.h"
#include "session/session.h"
#include "ui/labels/populate_util.h"

namespace vorn {

const config::BattleDifficultyTemplate* ShowDifficulty(float power, bool useMax, Label& powerLabel,
                                                       Label& nameLabel) {
  const auto* difficulty = BattleZoneUtils::GetDifficulty(power, User(), useMax);
  const Color color = difficulty ? CmsConverter::ParseColor(difficulty->colour) : kWhite;
  PopulateUtil::Populate(&powerLabel, RoundToEvenInt(power));
  powerLabel.SetColor(color);
  nameLabel.Object().SetActive(difficulty);
  if (difficulty) PopulateUtil::Tran(&nameLabel, difficulty->name);
  nameLabel.SetColor(color);
  return difficulty;
}

}  // namespace vorn
