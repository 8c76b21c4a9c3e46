/*
 * Pins a seeded generator to exact numbers, so that a seed gives the same draws, ranges and floats
 * wherever it runs. State can be taken from one generator and given to another, which then
 * continues the same sequence. The draw count tells the tests which calls use up a draw; it starts
 * at 1, as seeding itself discards one.
 */
#include "foundation/random/qv_random.h"

#include <gtest/gtest.h>

#include <bit>
#include <limits>
#include <vector>

namespace vorn {
namespace {

constexpr int32_t kMin = std::numeric_limits<int32_t>::min();

// Takes the generator by value, so these draws come from a copy and not from the caller's
// generator.
std::vector<uint32_t> FiveDraws(QVRandom random) {
  std::vector<uint32_t> draws;
  for (int i = 0; i < 5; ++i) draws.push_back(random.GetNext());
  return draws;
}

TEST(QVRandom, DrawsAreThoseOfTheSeed) {
  struct Case {
    int32_t seed;
    QVRandom::State afterSeeding;
    std::vector<uint32_t> draws;
  };
  // The states are those after the draw that seeding discards, so a generator made from such a
  // state gives the listed draws at once. Seeds 0 and 1 share one sequence.
  const Case cases[] = {
      {1, {36969, 176904000}, {1661456011, 467032730, 407686298, 1583167885, 1810874946}},
      {0, {36969, 176904000}, {1661456011, 467032730, 407686298, 1583167885, 1810874946}},
      {12345, {456382305, 121753023}, {981372145, 814819794, 1198433366, 386667940, 85487134}},
      {-7, {-1872425696, 574487999}, {943106029, 2115145153, 711475311, 1150508129, 1815063906}},
      {kMin, {-32768, 79113232}, {1944507977, 1128275786, 1661931157, 776557864, 569610369}},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.seed);
    QVRandom random(c.seed);
    EXPECT_EQ(random.GetState(), c.afterSeeding);
    EXPECT_EQ(FiveDraws(random), c.draws);
    random.SetSeed(c.seed);
    EXPECT_EQ(FiveDraws(random), c.draws);
    EXPECT_EQ(FiveDraws(QVRandom(c.afterSeeding)), c.draws);
  }
  EXPECT_EQ(QVRandom().GetState(), QVRandom(1).GetState());
}

TEST(QVRandom, RangesAreThoseOfTheSeed) {
  // Each kind of range has its own generator with the same seed, so each begins at the first draw
  // and none depends on how many draws the others take.
  QVRandom fractions(12345), wholes(12345), floats(12345), shakes(12345);
  for (const float expected : {0.203125f, 0.65234375f, 0.5703125f, 0.337890625f, 0.720703125f}) {
    EXPECT_EQ(fractions.GetFloat(), expected);
  }
  // The results are the remainders of the draws by 10: 981372145, 814819794 and 1198433366, the
  // first draws of seed 12345, give 5, 4 and 6.
  for (const int32_t expected : {5, 4, 6, 0, 4, 4, 5, 0}) {
    EXPECT_EQ(wholes.Range(0, 10), expected);
  }
  for (const float expected : {-0x1.199998p-1f, 0x1.e1999cp+1f, 0x1.7cccdp+1f, 0x1.7cccdp-1f}) {
    EXPECT_EQ(floats.Range(-2.5f, 7.1f), expected);
  }
  for (const float expected : {0x1.713332p+1f, 0x1.c1b334p+1f, 0x1.b3p+1f, 0x1.89599ap+1f}) {
    EXPECT_EQ(shakes.Shake(3.3f, 0.7f), expected);
  }
}

// One hash over many mixed draws, made with an independent program: any compiler, optimisation or
// processor that rounds in another way changes it.
TEST(QVRandom, HundredThousandDrawsGiveTheSameBitsEverywhere) {
  QVRandom random(2024);
  uint64_t hash = 0xcbf29ce484222325;
  const auto mix = [&hash](uint32_t bits) { hash = (hash ^ bits) * 0x100000001b3; };
  // The bits are mixed in, not the value converted to a whole number, so a difference in the last
  // place of a float already changes the hash.
  const auto mixFloat = [&mix](float value) { mix(std::bit_cast<uint32_t>(value)); };
  for (int32_t i = 0; i < 20000; ++i) {
    const auto number = static_cast<float>(i);
    mix(random.GetNext());
    mixFloat(random.GetFloat());
    mix(static_cast<uint32_t>(random.Range(-5, i + 1)));
    mixFloat(random.Range(-1.1f, number * 0.37f));
    mixFloat(random.Shake(number, 0.3f));
  }
  EXPECT_EQ(hash, 0x8b4fd4663464698f);
  // Seeding takes one draw and each round five: 1 + 20000 * 5 = 100001.
  EXPECT_EQ(random.DrawCount(), 100001u);
}

TEST(QVRandom, TheLargestDrawStaysInRange) {
  // This state leads to a draw of 2^31, one more than an int32_t can hold. The remainder must be
  // taken unsigned to stay in range: by 10 it is 8, and by 3 it is 2, the index of the last
  // element.
  const QVRandom::State before{kMin, 0};
  const std::vector<int> list = {1, 2, 3};
  EXPECT_EQ(QVRandom(before).GetNext(), 2147483648u);
  EXPECT_EQ(QVRandom(before).Range(0, 10), 8);
  EXPECT_EQ(*QVRandom(before).PickOne(list), 3);
  EXPECT_EQ(std::bit_cast<uint32_t>(QVRandom(before).GetFloat()), 0u);
}

TEST(QVRandom, WholeRangesWithoutRoomOrWithAllOfIt) {
  QVRandom random;
  // A range without room still uses up a draw, which takes the count from 1 to 2.
  EXPECT_EQ(random.Range(5, 5), 5);
  EXPECT_EQ(random.DrawCount(), 2u);
  // The width of this range is 4294967295 and does not fit an int32_t. Any result is allowed, so
  // only the count is checked.
  random.Range(kMin, std::numeric_limits<int32_t>::max());
  EXPECT_EQ(random.DrawCount(), 3u);
}

TEST(QVRandom, DrawsOnlyWhatIsUncertain) {
  QVRandom random;
  EXPECT_EQ(random.DrawCount(), 1u);  // the one that seeding discards
  EXPECT_TRUE(random.Chance(1));
  EXPECT_FALSE(random.Chance(0));
  const std::vector<int> none;
  EXPECT_EQ(random.PickOne(none), nullptr);
  EXPECT_EQ(random.DrawCount(), 1u);
  // Neither 0.5 nor NaN is certain, so both take a draw, 1 + 2 = 3, though NaN can only come out
  // false.
  random.Chance(0.5f);
  EXPECT_FALSE(random.Chance(std::numeric_limits<float>::quiet_NaN()));
  EXPECT_EQ(random.DrawCount(), 3u);

  // The drawn fraction may equal the chance: seed 12345 draws 0.203125 first, so a chance of
  // 0.203125 holds and one of about 0.202 does not.
  const float fraction = QVRandom(12345).GetFloat();
  EXPECT_TRUE(QVRandom(12345).Chance(fraction));
  EXPECT_FALSE(QVRandom(12345).Chance(fraction - 0.001f));
}

TEST(QVRandom, TellsTheObserverOfEachDraw) {
  QVRandom random;
  std::vector<uint32_t> counts;
  // The observer is called before its draw is counted: the first one after seeding still sees 1,
  // the next sees 2.
  random.SetDrawObserver([&] { counts.push_back(random.DrawCount()); });
  random.GetFloat();
  random.Range(0, 3);
  EXPECT_EQ(counts, (std::vector<uint32_t>{1, 2}));
}

}  // namespace
}  // namespace vorn
