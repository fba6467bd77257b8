#pragma once
#include <string>

#include "core/build_settings.h"
#include "core/component.h"

namespace QV {

class QVVersioning final : public QVComponent {
 public:
  std::string version;  // the app's, once this is switched on
  std::string build = Build::kBuild;

 protected:
  void OnEnable() override;
};

}  // namespace QV
