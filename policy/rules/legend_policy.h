#pragma once

namespace QV::Policy {

// Extras for players who have seen everything; off until someone switches them on.
struct LegendPolicy {
  bool enabled = false;
  bool legend_archive_enabled = false;
  bool end_of_content_picker_enabled = false;
};

}  // namespace QV::Policy
