// The larger entries of the developers' menu. Those of the bundles, the troops, the remote log and
// the scene have files of their own.
#pragma once

#include <filesystem>
#include <string>

namespace vorn {

void LogEnvironment();
void LogFolder(const std::string& name, const std::filesystem::path& path);

// ---- The battle that has just ended ----
void MailReplay();      // to the address for the players' feedback
void ValidateBattle();  // fights it again, and compares

// ---- Of the session ----
void PlayTestDialogue();
void TestBattleAnimations();
void ShowTestConflict();
void RedeemFailingPromoCode();
void ShowLatestGains();  // what the latest attack has taught the troops, as a carousel
void SendMassiveChat();  // a hundred thousand letters, to the whole world
void ScoutSelf();        // as a rival in a war sees him
void MakeMeRich();       // only in mocked play, where no server would mind

// ---- The device ----
void SetQuality(int32_t level);
void AddJunk16MbMem();  // of a texture that is never released
void ClearPreferences();
void StartNewAccount();  // forgets the present one, and restarts

}  // namespace vorn
