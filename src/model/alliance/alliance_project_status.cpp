/*
 * Tracks the donations to one project level. The server's status replaces everything, news of a
 * donation sets new totals, and the user's own donation is added at once without waiting for an
 * answer. Each of these ends in `updated`; only the user's donation can raise `completed`.
 */
#include "model/alliance/alliance_project_status.h"

#include <algorithm>

#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "model/context/model_context.h"
#include "model/profile/user_profile.h"
#include "model/requirements/requirements.h"
#include "records/net/notification.h"

namespace vorn {

void AllianceProjectStatus::PopulateFromTO(const model::AllianceProjectStatusTO& to) {
  totalDonated_ = to.totalDonated;
  donations_ = to.donations;
  donationsKnown_ = true;
  complete_ = to.completed;
  updated.Raise();
}

int32_t AllianceProjectStatus::RequiredAmount() const {
  return project_.resourceRequired ? project_.resourceRequired->amount : 0;
}

float AllianceProjectStatus::Progress() const {
  // A project that asks for no resource stays at 0, while one that asks for an amount of 0 counts
  // as full, which also avoids dividing by zero. 150 given of 100 makes 1.5.
  if (!project_.resourceRequired) return 0;
  if (RequiredAmount() == 0) return 1;
  return static_cast<float>(totalDonated_) / static_cast<float>(RequiredAmount());
}

bool AllianceProjectStatus::EvaluatePredicate() const {
  return Requirements::Eval(project_.requirement(), context_);
}

std::vector<AllianceProjectStatus::Donation> AllianceProjectStatus::GetSortedDonations() const {
  std::vector<Donation> sorted = donations_;
  // Gifts of 50 at time 10, 80 at time 20 and 50 at time 5 come out as 80, the 50 from time 5,
  // then the 50 from time 10.
  std::ranges::stable_sort(sorted, [](const Donation& a, const Donation& b) {
    if (a.donated != b.donated) return a.donated > b.donated;
    return a.lastDonationTimestamp < b.lastDonationTimestamp;
  });
  return sorted;
}

const AllianceProjectStatus::Donation* AllianceProjectStatus::FindDonation(
    std::string_view clide) const {
  return Find(donations_, [clide](const Donation& donation) { return donation.clide == clide; });
}

// The reference holds only until the next donation is added, as the vector may then move its
// elements.
AllianceProjectStatus::Donation& AllianceProjectStatus::FindOrAddDonation(std::string_view clide) {
  const auto known = std::ranges::find(donations_, clide, &Donation::clide);
  if (known != donations_.end()) return *known;
  Donation& added = donations_.emplace_back();
  added.clide = clide;
  return added;
}

void AllianceProjectStatus::UpdateDonation(
    const commands::AllianceProjectDonationNotifcationTO& news) {
  // News carries totals, not increments, so hearing the same twice changes nothing.
  totalDonated_ = news.totalDonated;
  if (donationsKnown_) FindOrAddDonation(news.clide).donated = news.playerDonated;
  updated.Raise();
}

void AllianceProjectStatus::AddMyDonation(int32_t amount) {
  if (!context_.user) return;
  // Must be read before the amount is added. With 100 required and 90 given, a gift of 20
  // completes the project; a further gift finds it no longer short and doesn't complete it again.
  const bool wasShort = totalDonated_ < RequiredAmount();
  totalDonated_ += amount;

  donationsKnown_ = true;
  Donation& mine = FindOrAddDonation(context_.user->clide);
  mine.donated += amount;
  mine.lastDonationTimestamp = DateTimeToUnixMs(context_.Now());
  if (context_.device.resolve(context_.Data().Features().allianceProjectContributionsCooldown)) {
    // Marks the start of the cooldown, not its end; IsReadyForDonation measures the project's
    // cooldown from here.
    mine.cooldownTimestamp = mine.lastDonationTimestamp;
  }

  const bool completes = wasShort && totalDonated_ >= RequiredAmount();
  if (completes) complete_ = true;
  updated.Raise();
  if (completes) completed.Raise();
}

void AllianceProjectStatus::EndMyCooldown() {
  // Checked first because FindOrAddDonation would otherwise enter a donation for a user who gave
  // nothing.
  if (!context_.user || !FindDonation(context_.user->clide)) return;
  FindOrAddDonation(context_.user->clide).cooldownTimestamp = 0;
}

bool AllianceProjectStatus::TakeAutoComplete() {
  // A requirement that doesn't hold yet leaves triedAutoComplete_ unset, so the question can be
  // asked again later.
  if (complete_ || triedAutoComplete_ || RequiredAmount() != 0 || !EvaluatePredicate())
    return false;
  triedAutoComplete_ = true;
  return true;
}

}  // namespace vorn
