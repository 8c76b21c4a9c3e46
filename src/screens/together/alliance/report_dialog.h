// The player reports what somebody has said or called himself, ui/together/alliance/report.
#pragma once

#include <cstdint>
#include <string>

#include "records/forward.h"
#include "records/net/base_ops.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class UIScrollablePopupList;

class ReportDialog : public BaseDialog {
 public:
  enum class ReportType : uint8_t { Player, Alliance };

  static bool Supported();  // the config has a template for it
  // With the id of the one that is reported, and the news that brought the offending line.
  static ReportDialog* Show(ReportType type, std::string targetId,
                            const commands::NotificationTO* srcNotification = nullptr);

  void Declare(Settings& settings) override;

 private:
  void OnFirstFrame() override;
  void SubmitClicked();

  Handle<UIScrollablePopupList> reasonList_;

  ReportType type_ = ReportType::Player;
  std::string targetId_;
  veskel::Box<commands::NotificationTO> srcNotification_;
};

}  // namespace vorn
