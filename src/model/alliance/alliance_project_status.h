// How far an alliance has come with one level of a project, and who gave what.
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "foundation/collections/event.h"
#include "records/forward.h"
#include "records/net/model.h"

namespace vorn {

class ModelContext;

class AllianceProjectStatus {
 public:
  using Donation = model::AllianceProjectDonationTO;

  AllianceProjectStatus(ModelContext& context, const config::AllianceProjectTemplate& project)
      : context_(context), project_(project) {}

  void PopulateFromTO(const model::AllianceProjectStatusTO& to);

  const config::AllianceProjectTemplate& Template() const { return project_; }
  bool Complete() const { return complete_; }
  int32_t TotalDonated() const { return totalDonated_; }
  float Progress() const;  // 1 when all that is needed was given, and above for more
  // Whether the project's requirement holds for the user.
  bool EvaluatePredicate() const;

  // The largest first; of equal ones the earlier.
  std::vector<Donation> GetSortedDonations() const;
  const Donation* FindDonation(std::string_view clide) const;  // null for none
  // What the server tells of a member's donation.
  void UpdateDonation(const commands::AllianceProjectDonationNotifcationTO& news);

  // ---- The user's donations ----
  // The one that reaches the goal completes the project; without a goal only the server can.
  void AddMyDonation(int32_t amount);
  void EndMyCooldown();
  // A project that costs nothing needs one empty donation as soon as its requirement holds. True,
  // once, when that should be sent.
  bool TakeAutoComplete();

  Event<> updated;
  Event<> completed;  // by the user's donation

 private:
  int32_t RequiredAmount() const;
  Donation& FindOrAddDonation(std::string_view clide);

  ModelContext& context_;
  const config::AllianceProjectTemplate& project_;
  bool complete_ = false;
  int32_t totalDonated_ = 0;
  std::vector<Donation> donations_;
  bool donationsKnown_ = false;  // from the server, or since the user gave
  bool triedAutoComplete_ = false;
};

}  // namespace vorn
