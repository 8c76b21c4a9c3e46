/*
 * Checks which picture an emblem shows when it is set up directly, when it follows the user's
 * avatar or alliance by its mode, and when it is disabled. Each test adds emblems to the fixture's
 * own scene, changes the emblem or the model, runs frames so that loads and updates arrive, and
 * then reads the child "picture". Avatars are compared through a second emblem that is set up with
 * the expected id.
 */
#include "screens/player/emblems/emblem_symbol.h"

#include <gtest/gtest.h>

#include "config/game_data.h"
#include "config/operations/flags.h"
#include "content/loading/resource_loader.h"
#include "engine/scene/scene.h"
#include "engine/widgets/sprites/atlas.h"
#include "engine/widgets/sprites/sprite.h"
#include "model/alliance/alliance.h"
#include "model/profile/player_info.h"
#include "model/profile/user_profile.h"
#include "session/session.h"
#include "ui/support/ui_scene.h"

namespace vorn {
namespace {

class Emblem : public testing::Test, public UiScene {
 protected:
  EmblemSymbol& Add(const std::string& mode = "disable") {
    return *Show(R"(<use template="ui/parts/avatar" autoMode=")" + mode + R"("/>)")
                .Get<EmblemSymbol>();
  }
  static Sprite& PictureOf(const EmblemSymbol& emblem) {
    return *emblem.Object().FindChild("picture")->Get<Sprite>();
  }

  // Equal avatars share their texture.
  void ExpectAvatar(const EmblemSymbol& emblem, std::string_view avatarId) {
    EmblemSymbol& sample = Add();
    sample.SetPersonalAvatar(avatarId);
    // Gives the sample, and a load of the tested emblem that is still under way, time to arrive
    // before the textures are compared.
    RunFrames(6);
    ASSERT_TRUE(PictureOf(emblem).Data());
    EXPECT_EQ(PictureOf(emblem).GetAtlas()->texture, PictureOf(sample).GetAtlas()->texture);
    sample.Object().DestroyNow();
  }
};

TEST_F(Emblem, TheLatestSetUpWins) {
  EmblemSymbol& emblem = Add();
  emblem.SetPersonalAvatar("avatar-beacon");
  RunFrames(3);

  // Holds loads back so that both requests are under way together. The zenith must not turn up
  // after the beacon that was asked for last.
  Service<ResourceLoader>().BlockSlowLoads(2);
  emblem.SetPersonalAvatar("lum-zenith");
  emblem.SetPersonalAvatar("avatar-beacon");
  // "avatar-beacon" and "lum-beacon" lead to the same texture.
  ExpectAvatar(emblem, "lum-beacon");

  emblem.SetDisabled();
  // No frame runs in between: disabling has to empty the picture at once.
  EXPECT_FALSE(PictureOf(emblem).Data());
  emblem.SetPersonalAvatar("avatar-beacon");
  ExpectAvatar(emblem, "lum-beacon");

  // An unknown avatar falls back to one picked from the player's id. The pick has to be
  // repeatable, since the expectation computes it a second time.
  emblem.SetPersonalAvatar("unknown", "player-7");
  ExpectAvatar(emblem, RandomAvatarId(Data(), "player-7"));
}

TEST_F(Emblem, FollowsTheUsersAvatar) {
  const EmblemSymbol& emblem = Add("myPersonalFlag");
  for (const char* id : {"avatar-mender", "avatar-kestrel"}) {
    config::PersonalFlag flag;
    flag.avatar_id = id;
    User().Info().SetPersonalFlag(flag);
    ExpectAvatar(emblem, id);
  }
}

TEST_F(Emblem, FollowsAnAllianceThatIsJoinedLaterUntilItIsLeft) {
  const Sprite &mine = PictureOf(Add("myAllianceFlag")), &rival = PictureOf(Add("rivalAlliance"));
  // Lets both emblems start while there is no alliance yet, so that the join reaches them as a
  // change.
  RunFrames(2);
  Alliance alliance(Online().Context(), "a1", "Dawn");
  User().JoinAlliance(alliance, nullptr);
  RunFrames(2);

  config::AllianceFlag flag;
  flag.emblem_id = "star";
  flag.foreground_id = "amber";
  alliance.info.SetFlag(flag);
  RunFrames(2);
  EXPECT_EQ(mine.SpriteName(), "star");
  // The colour "amber" has 0x33 as its blue part, which is 51 / 255 = 0.2.
  EXPECT_NEAR(mine.GetColor().b, 0x33 / 255.0f, 0.001f);
  EXPECT_FALSE(rival.Data());

  User().SetAllianceMembership(nullptr);
  RunFrames(2);
  EXPECT_FALSE(mine.Data());
}

TEST_F(Emblem, OfAnAllianceStandsBeforeTheColourOfItsSide) {
  EmblemSymbol& emblem = Add();
  for (const char* side : {"vorthane", "lumarch"}) {
    model::AllianceTO alliance;
    alliance.flag.Ensure().emblem_id = "star";
    alliance.faction = side;
    emblem.Setup(alliance);
    const SceneObject& plum = *emblem.Object().FindChild("backdrop/vorthane");
    // One emblem serves both rounds, so the second also proves that the backdrop of the first is
    // switched off again.
    EXPECT_EQ(plum.IsActive(), alliance.faction == "vorthane");
  }
}

}  // namespace
}  // namespace vorn
