#include "app/boot.h"
#include "engine/screen/window.h"
#include "engine/store.h"
#include "platform/http.h"
#include "platform/services.h"
#include "platform/stand_ins.h"

int main() {
  platform::StandIns::Get().device.browser = platform::OpenInBrowser;
  platform::Services::Get().http = platform::MakeNetwork();  // in place of its stand-in
  return engine::RunWindow("jj 2", {.store_path = engine::DataFolder() + "/player", .boot = QV::Boot},
                           engine::Picture::Load("Launch/qv_mark"));
}
