// All ranks of a collection, ui/army/collections/ranks_dialog, and the news that the user has a new
// one, ui/army/collections/rank_up.
#pragma once

#include "ui/dialogs/base_dialog.h"

namespace vorn {

class Label;
class QVPooledUITable;
class UIScalingSprite;

class CollectionsRanksDialog : public BaseDialog {
 public:
  static void Show();

  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;

  Handle<QVPooledUITable> grid_;
};

class CollectionsRankIncreasedDialog : public BaseDialog {
 public:
  // For whoever has changed the user's collection: the news waits until he is free for it.
  static void ShowIfRisen();

  void Close() override;

  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;

  Handle<UIScalingSprite> rankIcon_;
  Handle<Label> subtitle_, hint_;
};

}  // namespace vorn
