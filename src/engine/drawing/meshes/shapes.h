// Meshes written as shapes, flat-shaded and coloured by vertex:
//
//   <model>
//     <block size="3 0.2 3" color="slate" omit="bottom"/>
//     <shapes position="0 0.2 0" color="white">
//       <prism sides="8" radius="0.8" height="2" taper="0.7" top="gold"/>
//       <cone sides="4" radius="0.2" height="1" position="1 0 1" around="4"/>
//       <sphere radius="0.3" position="0 2.3 0" color="sky" glow="true"/>
//     </shapes>
//   </model>
//
// A shape stands on its position and rises along y; only a sphere has its middle there.
//
//   block    size="x y z"
//   prism    sides radius height; a side, not a corner, looks along z. The radius reaches corners
//   cone     the same, up to a point
//   sphere   sides radius; half="true" is a dome
//   ring     sides radius inner height; flat if the height is 0
//   plane    size="x z" cells="x z"; checker="COLOUR" for every other cell. The only one with UVs
//   outline  points="x z, x z, ..." height; either way round, and it needn't be convex
//   shapes   holds others, which take its color, glow, omit, bone and part unless they have their
//            own. As the top element of a file it is a Mesh, and others can <use> it
//
// For any of them:
//
//   position rotation scale
//   color, top (of the top face), fade (the colour that it has reached at its top), glow
//   taper="0.5" or "x z"   the size of the top, as a share of the bottom's
//   lean="x z"             how far the top is pushed aside
//   omit="bottom top"      faces that nobody sees
//   repeat="3" step="x y z"   copies, made in this order: in a row,
//   at="x z, x z, ..."        at each of these points,
//   mirror="x z"              across the middle of what holds it,
//   around="6"                and round the y axis of that
//   vary="0.2" spin="30"   how much the copies of `at` differ: a share of their size, and [degrees]
//   part="1"               is drawn with the renderer's second material
//   bone="ID"              in a <skin>: follows that object, and is written in its space
//   mirrorBone="ID"        and a copy, mirrored in x, follows this one: the other arm
#pragma once

#include <vector>

#include "engine/drawing/meshes/mesh.h"
#include "engine/templates/element.h"

namespace vorn {

class SceneObject;

class ShapeBuilder {
 public:
  // False if the element is no shape. Throws AssetError.
  bool Add(const Element& element, Reading& reading);

  // What has a bone stays in that bone's space.
  void Fill(Mesh& mesh) const;
  // By their numbers. The first is null, for what has none.
  const std::vector<SceneObject*>& Bones() const { return bones_; }

 private:
  struct Shape;

  void Add(const Element& element, Reading& reading, const Shape& holder,
           const std::vector<Matrix4>& holderPoses);
  void AddFaces(const Shape& shape, SceneObject* bone, const std::vector<Matrix4>& poses);

  std::vector<MeshData> parts_;
  std::vector<SceneObject*> bones_{nullptr};
  size_t vertices_ = 0;
};

}  // namespace vorn
