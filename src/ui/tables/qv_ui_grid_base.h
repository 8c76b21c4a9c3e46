// What QVUIGrid and QVPooledUITable share. Their cells are the children of a box, which measures
// and places them; a scroll view round that box says in which direction the list runs.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/templates/object_template.h"
#include "foundation/math/rect.h"
#include "ui/tables/cell_types.h"

namespace vorn {

class Box;
class ScrollView;

class QVUIGridBase : public Component {
 public:
  static constexpr float kBrisk = 20;  // the usual strength of a scroll that the player should see

  Handle<const ObjectTemplate> cell;  // its root is a widget
  bool inverted = false;              // the last entry is shown first

  virtual int32_t NumberOfCells() const = 0;  // the entries, shown or not
  virtual void RemoveAll() = 0;

  // Of the cells that exist now, those with this component, in the order in which they are shown.
  template <class Cell = SceneObject>
  std::vector<Cell*> Cells() const {
    if constexpr (std::same_as<Cell, SceneObject>) {
      return CellObjects();
    } else {
      std::vector<Cell*> found;
      for (const SceneObject* object : CellObjects()) {
        if (Cell* one = object->Get<Cell>()) found.push_back(one);
      }
      return found;
    }
  }

  // ---- Scrolling, also right after a fill. A strength of 0 jumps; see ScrollView::SpringTo ----
  ScrollView* View() const;  // null for a list that doesn't scroll
  // The entry comes to the middle, as far as the ends allow. An index outside the list does
  // nothing.
  void ScrollToIndex(int32_t index, float strength = kBrisk);
  void ScrollToBeginning(float strength = kBrisk) { ScrollToCell(0, 0, strength); }
  void ScrollToEnd(float strength = kBrisk) { ScrollToCell(NumberOfCells() - 1, 1, strength); }
  bool IsScrollNearBeginning(float range) const;  // [units]

  void Declare(Settings& settings) override;
  void OnRead(Reading& reading) override;

 protected:
  // An entry has an *index* in its list and a *position* as it is shown. This goes both ways.
  int32_t Mirrored(int32_t number) const {
    return inverted ? NumberOfCells() - 1 - number : number;
  }

  virtual std::vector<SceneObject*> CellObjects() const = 0;
  // `point` is the share of the cell's length that should come to the middle.
  virtual void ScrollToCell(int32_t position, float point, float strength) = 0;

  Box& Holder() const { return *holder_; }
  const ObjectTemplate& CellTemplate() const;        // throws if none is set
  SceneObject& NewCell(const ObjectTemplate& from);  // the holder's last child
  void DestroyCells();                               // also those that the template has brought
  void ShowEmptyNote(bool shown);

  // ---- Along the list [units]: 0 is the frame's top or left edge before any scrolling ----
  struct Span {
    float start, end;
  };
  bool IsHorizontal() const;
  float Along(Vector2 size) const { return IsHorizontal() ? size.x : size.y; }
  float ViewLength() const { return Along(Frame().Size()); }
  float Scrolled() const;
  Vector2 OffsetAt(float scrolled) const;
  float ScrolledToCentre(const SceneObject& object, float point) const;
  void ScrollWithin(float scrolled, float strength);
  Span SpanOf(const Rect& inView) const;
  Rect RectOf(Span span) const;

  void OnCreated() override;

 private:
  Rect Frame() const;

  Handle<Box> holder_;
  Handle<SceneObject> emptyNote_;  // shown when a fill has given no cell
  bool centreIfFits_ = false;
};

}  // namespace vorn
