#include <cstdlib>

#include "app/boot.h"
#include "engine/screen/window.h"
#include "engine/store.h"
#include "platform/ads_stand_in.h"
#include "platform/http.h"
#include "platform/services.h"
#include "platform/stand_ins.h"

int main() {
  if (std::getenv("JJ2_TEST_ADS")) {
    auto& ads = platform::StandIns::Get().ads;
    ads.exists = ads.drawn = true;
  }
  platform::StandIns::Get().device.browser = platform::OpenInBrowser;
  platform::Services::Get().http = platform::MakeNetwork();  // in place of its stand-in
  return engine::RunWindow("jj 2", {.store_path = engine::DataFolder() + "/player", .boot = QV::Boot},
                           engine::Picture::Load("Launch/qv_mark"));
}
