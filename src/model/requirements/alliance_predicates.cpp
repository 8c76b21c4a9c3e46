/*
 * Decides whether a player meets the config's demands on his alliance: its members, level, league
 * level, projects and his role in it. Each class reads its limits from its record and the player's
 * state from the context at the time of the call, and adds no state of its own. Without an
 * alliance none of them is met, and current progress, where a class reports it, is 0. The classes
 * are hidden in this file and reach the predicate cache through the registration at the end.
 */
#include "model/requirements/alliance_predicates.h"

#include "config/entities/same_record.h"
#include "config/game_data.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "model/alliance/alliance.h"
#include "model/alliance/alliance_projects.h"
#include "model/alliance/alliance_roles.h"
#include "model/context/model_context.h"
#include "model/profile/user_profile.h"
#include "model/requirements/ranges.h"
#include "records/config/requirement.h"

namespace vorn {
namespace {

class AllianceMembersPredicate : public Predicate<config::AllianceMembersRequirement> {
 public:
  using Predicate::Predicate;
  bool Evaluate(const RequirementContext& context) const override {
    const Alliance* alliance = context.profile.GetAlliance();
    if (!alliance) return false;
    // Without a range, being in an alliance is enough.
    const config::IntRange* range = Record().membersRange.get();
    if (!range) return true;
    const int32_t count = alliance->GetMemberCount();
    // A maximum below the minimum means there is no upper limit: 10 to 0 admits 10 members and
    // more, while 10 to 20 stops at 20.
    const bool hasUpperBound = range->max >= range->min;
    return count >= range->min && (!hasUpperBound || count <= range->max);
  }
  std::string GetShortMessage(const RequirementContext&) const override {
    return Lang::Tran("alliance-members-required", {{"min", AddCommasToNumber(GetGoalProgress())}},
                      "You need [min] alliance members.");
  }
  // The goal is the lower end of the range. The upper end is known only to Evaluate, so the
  // numbers alone don't tell of it.
  int32_t GetGoalProgress() const override {
    return Record().membersRange ? Record().membersRange->min : 0;
  }
  int32_t GetCurrentProgress(const RequirementContext& context) const override {
    const Alliance* alliance = context.profile.GetAlliance();
    return alliance ? alliance->GetMemberCount() : 0;
  }
};

class AllianceLevelPredicate : public Predicate<config::AllianceLevelRequirement> {
 public:
  using Predicate::Predicate;
  bool Evaluate(const RequirementContext& context) const override {
    // The alliance is tested separately because progress is 0 without one, which would meet a
    // minimum of 0.
    return context.profile.GetAlliance() &&
           GetCurrentProgress(context) >= Record().minAllianceLevel;
  }
  std::string GetShortMessage(const RequirementContext&) const override {
    return Lang::Tran("alliance-level-required",
                      {{"RequiredAllianceLevel", std::to_string(Record().minAllianceLevel)}},
                      "You need alliance level [RequiredAllianceLevel]");
  }
  int32_t GetGoalProgress() const override { return Record().minAllianceLevel; }
  int32_t GetCurrentProgress(const RequirementContext& context) const override {
    const Alliance* alliance = context.profile.GetAlliance();
    return alliance ? alliance->info.level : 0;
  }
};

class AllianceLeagueLevelPredicate : public Predicate<config::AllianceLeagueLevelRequirement> {
 public:
  using Predicate::Predicate;
  bool Evaluate(const RequirementContext& context) const override {
    // Here too the 0 of a player without an alliance mustn't pass for a league level that lies in
    // the range.
    return context.profile.GetAlliance() &&
           IsInRange(Record().levelRange, GetCurrentProgress(context));
  }
  int32_t GetGoalProgress() const override {
    return Record().levelRange ? Record().levelRange->min : 0;
  }
  int32_t GetCurrentProgress(const RequirementContext& context) const override {
    const Alliance* alliance = context.profile.GetAlliance();
    return alliance ? alliance->info.leagueLevel : 0;
  }
};

class AllianceProjectPredicate : public Predicate<config::AllianceProjectRequirement> {
 public:
  using Predicate::Predicate;
  bool Evaluate(const RequirementContext& context) const override {
    const Alliance* alliance = context.profile.GetAlliance();
    const config::AllianceProjectTemplate* wanted = Record().project();
    if (!alliance || !wanted) return false;
    // Searches by upgrade path, so the status found may stand at another level than the wanted
    // one. None means that the alliance has nothing on this path, and the demand isn't met.
    const auto* status = alliance->Projects().GetCurrentStatusByUpgradePath(wanted->upgradePath_id);
    if (!status) return false;
    // A level is only begun when the one below is complete.
    const int32_t reached = status->Template().level;
    // If level 3 is wanted, a project at level 4 will do even while unfinished, one at level 3
    // must be complete, and one at level 2 fails.
    return reached > wanted->level || (reached == wanted->level && status->Complete());
  }
  std::string GetShortMessage(const RequirementContext&) const override {
    // A record without a project leaves the name empty; Evaluate answers no for it.
    const std::string name = Record().project() ? Lang::Tran(Record().project()->name) : "";
    return Lang::Tran("alliance-project-required", {{"ProjectName", name}},
                      "You need to complete [ProjectName]");
  }
};

class AllianceRolePredicate : public Predicate<config::AllianceRoleRequirement> {
 public:
  using Predicate::Predicate;
  bool Evaluate(const RequirementContext& context) const override {
    const AllianceMember* member = context.profile.AllianceMembership();
    // Asks for this one role and compares no ranks, so holding a different role doesn't count.
    return member && SameRecord(member->Role(), GetWantedRole(context));
  }
  std::string GetShortMessage(const RequirementContext& context) const override {
    const ModelContext& model = context.profile.Context();
    const config::AllianceRole* role = GetWantedRole(context);
    // The form of the role's name follows the user of the model context. If there is none, the
    // flag stays false.
    const bool female = model.user && model.user->IsFemale();
    const std::string name = role ? GetLocalisedRoleSingular(model.Data(), role, female) : "";
    return Lang::Tran("alliance-role-required", {{"roleName", name}},
                      "You need to be a [roleName].");
  }

 private:
  // A record that names no role means the default one of the config. Evaluate and the message both
  // ask here, so the role named is the one tested.
  const config::AllianceRole* GetWantedRole(const RequirementContext& context) const {
    return Record().role() ? Record().role() : GetDefaultRole(context.profile.Context().Data());
  }
};

}  // namespace

// A new predicate class needs its own line here, since nothing outside this file can name it.
void RegisterAlliancePredicates(const PredicateCache::AddMaker& add) {
  AddPredicate<AllianceMembersPredicate>(add);
  AddPredicate<AllianceLevelPredicate>(add);
  AddPredicate<AllianceLeagueLevelPredicate>(add);
  AddPredicate<AllianceProjectPredicate>(add);
  AddPredicate<AllianceRolePredicate>(add);
}

}  // namespace vorn
