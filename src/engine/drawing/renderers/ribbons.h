// Bands that turn their flat side to the camera: a line through given points, and the trail of
// something that moves. Left out, their material is "materials/unlit".
#pragma once

#include <vector>

#include "engine/drawing/gradient.h"
#include "engine/drawing/renderers/renderer.h"
#include "foundation/math/curve.h"

namespace vorn {

class Ribbon : public Renderer {
 public:
  // Like its texture's u, both go from 0 at its start to 1 at its end.
  Curve width = Curve::Constant(0.1f);  // [units]
  Gradient color;

  BoundingBox Bounds() override;
  void Submit(DrawList& list) override;
  void Declare(Settings& settings) override;

 protected:
  virtual void ListPoints(std::vector<Vector3>& inWorld) const = 0;

 private:
  std::string_view DefaultMaterial() const override { return "materials/unlit"; }
  void UpdatePath();

  std::vector<Vector3> path_;
  Mesh mesh_;
};

class LineRenderer : public Ribbon {
 public:
  std::vector<Vector3> points;
  bool inWorld = false;  // they are, rather than in its object's space

  void Declare(Settings& settings) override;

 private:
  void ListPoints(std::vector<Vector3>& path) const override;
};

// It starts at its object, and is cleared when that is hidden.
class TrailRenderer : public Ribbon {
 public:
  float seconds = 0.5f;  // that a place stays part of it
  float spacing = 0.1f;  // [units] at least, between the places that it keeps

  void Clear() { places_.clear(); }
  void Declare(Settings& settings) override;

 private:
  struct Place {
    Vector3 position;
    double time;  // [s]
  };

  void OnLateFrame() override;
  void OnDisabled() override;
  void ListPoints(std::vector<Vector3>& path) const override;

  std::vector<Place> places_;  // the oldest first
};

}  // namespace vorn
