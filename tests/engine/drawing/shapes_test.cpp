/*
 * Builds meshes from shape markup and checks their geometry, colours and error messages. MeshOf
 * wraps the markup in a model and hands back the mesh of its renderer, which the tests then walk
 * triangle by triangle or vertex by vertex. Expected volumes can be worked out by hand, so a wrong
 * corner, scale or winding shows up as a wrong number. The last test fills a mesh directly,
 * without markup.
 */
#include <gtest/gtest.h>

#include "engine/drawing/renderers/mesh_renderer.h"
#include "engine/support/test_scene.h"

namespace vorn {
namespace {

const Mesh& MeshOf(TestScene& test, const std::string& shapes) {
  return *test.Make("<model>" + shapes + "</model>").Get<MeshRenderer>()->mesh;
}

// The volume comes out right only if the surface is closed and each triangle faces outwards.
TEST(Shapes, HaveTheirVolumeAndNormalsThatFitTheirFaces) {
  // With four sides, round shapes have simple volumes: the sphere of radius 3 is an octahedron of
  // 4/3 * 27 = 36. Negative scales and mirrors are among the cases because they would turn
  // triangles inside out. The two outlines run in opposite directions. The plane is open, yet
  // counts as the pyramid between it and the origin: 6 * 3 / 3 = 6.
  const struct {
    const char* shapes;
    size_t triangles;
    float volume;
  } cases[] = {
      {R"(<block size="1 2 3" rotation="10 20 30" position="4 5 6"/>)", 12, 6},
      {R"(<block size="2 3 2" taper="0.5" lean="1 2" scale="1 -2 1"/>)", 12, 14},
      {R"(<block taper="1 0"/>)", 8, 0.5f},
      {R"(<block omit="bottom"/>)", 10, 1},
      {R"(<prism sides="4" radius="1" height="3" scale="0.01 1 100"/>)", 12, 6},
      {R"(<cone sides="4" radius="1" height="3"/>)", 6, 2},
      {R"(<sphere sides="4" radius="3"/>)", 8, 36},
      {R"(<sphere sides="4" radius="3" half="true" position="0 1 0"/>)", 6, 18},
      {R"(<ring sides="4" radius="2" inner="1" position="0 1 0"/>)", 32, 6},
      {R"(<plane size="3 2" cells="3 2" position="0 3 0"/>)", 12, 6},
      {R"(<outline points="0 0, 3 0, 3 2, 2 2, 2 1, 1 1, 1 2, 0 2" position="0 1 0"/>)", 28, 5},
      {R"(<outline points="1 1, 2 1, 2 0, 0 0, 0 2, 1 2" position="0 1 0"/>)", 20, 3},
      {R"(<shapes mirror="x z" scale="2"><block position="2 0 0" repeat="2" step="0 2 0" around="3"/></shapes>)",
       12 * 24, 8 * 24},
      {R"(<block at="0 0, 3 1, -2 5" spin="180" repeat="2" step="0 2 0"/>)", 12 * 6, 6},
  };
  TestScene test;
  for (const auto& [shapes, triangles, expectedVolume] : cases) {
    const Mesh& mesh = MeshOf(test, shapes);
    EXPECT_EQ(mesh.indices.size() / 3, triangles) << shapes;
    float volume = 0;
    for (size_t i = 0; i < mesh.indices.size(); i += 3) {
      const auto corner = [&](size_t k) { return mesh.positions[mesh.indices[i + k]]; };
      const Vector3 normal = Cross(corner(1) - corner(0), corner(2) - corner(0));
      // This is the signed volume of the tetrahedron between the triangle and the origin. Parts
      // outside the shape cancel out on a closed surface, wherever it stands.
      volume += Dot(corner(0), normal) / 6;
      EXPECT_NEAR(Dot(Normalized(normal), mesh.normals[mesh.indices[i]]), 1, 0.001f) << shapes;
    }
    EXPECT_NEAR(volume, expectedVolume, 0.01f) << shapes;
  }
}

TEST(Shapes, AreColouredAndPlacedByWhatHoldsThem) {
  TestScene test;
  test.Write("post.xml", R"(<shapes><block size="1 2 1" fade="#0000ff" top="#00ff00"/></shapes>)");
  const Mesh& mesh = MeshOf(test, R"(<shapes color="#ff0000" position="0 1 0" rotation="0 90 0">
      <use template="post" position="3 0 0" mirror="x"/></shapes>)");
  // The post at x = 3 and its mirror image at -3 are turned onto z, and half a width is added:
  // 3.5.
  EXPECT_LT(
      Distance(mesh.bounds.min, {-0.5f, 1, -3.5f}) + Distance(mesh.bounds.max, {0.5f, 3, 3.5f}),
      0.001f);
  for (size_t i = 0; i < mesh.positions.size(); ++i) {
    // The post reaches from y = 1 to 3, so 2 parts its lower corners from its upper ones. The
    // lower ones take the red of the outer shapes, as the block names no colour of its own.
    const Color expected = mesh.normals[i].y > 0.9f  ? Color{0, 1, 0, 1}
                           : mesh.positions[i].y > 2 ? Color{0, 0, 1, 1}
                                                     : Color{1, 0, 0, 1};
    EXPECT_EQ(mesh.colors[i], expected);
  }
}

TEST(Shapes, AMistakeIsNamedWithItsLine) {
  const std::pair<std::string, std::string> cases[] = {
      {R"(<block radius="1"/>)", R"(<block> has no setting "radius")"},
      {R"(<prism sides="2"/>)", "sides must be from 3 to 256"},
      {R"(<plane cells="1e9"/>)", "cells must be from 1 to 256"},
      {R"(<cone height="-1"/>)", "a measure is negative"},
      {R"(<outline points="0 0, 1 1"/>)", "the number of points must be from 3 to 256"},
      {R"(<outline points="0 0, 3 3, 3 0, 0 1"/>)", "the outline crosses itself"},
      {R"(<shapes><model/></shapes>)", "<model> is no shape"},
      {R"(<block><block/></block>)", "only <shapes> holds others"},
      {R"(<shapes around="256" repeat="256"><block around="256"/></shapes>)",
       "too many copies: more than 65536"},
      {R"(<sphere sides="64" around="256"/>)", "too many vertices: more than 1048576"},
  };
  TestScene test;
  for (const auto& [shapes, mistake] : cases) {
    EXPECT_EQ(test.MistakeIn("<model>\n" + shapes + "</model>"), "bad.xml:2: " + mistake);
  }
}

TEST(Mesh, RefusesListsThatDoNotFit) {
  Mesh mesh;
  mesh.positions.resize(3);
  // A quad needs four vertices, and there are three.
  mesh.AddQuad(0);
  EXPECT_THROW(mesh.Changed(), std::logic_error);
  EXPECT_TRUE(mesh.indices.empty());  // or the Gpu would read beyond the vertices
}

}  // namespace
}  // namespace vorn
