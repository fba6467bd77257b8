#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace platform {

struct HttpRequest {
  std::string url;  // https; http only for a plain GET that tells nothing, and to this machine
  std::string method = "GET";
  std::vector<std::string> headers;  // "Name: value"
  std::string body;
  double timeout = 10;  // seconds
};
struct HttpAnswer {
  int status = 0;  // 0: there was no answer
  std::string body, error;
  bool ok() const { return error.empty() && status >= 200 && status < 300; }
};

class Http {
 public:
  virtual ~Http() = default;
  virtual void Send(const HttpRequest& request, std::function<void(const HttpAnswer&)> then) = 0;
};

std::unique_ptr<Http> MakeNetwork();  // the real one; requests go out one after another

// A link in this machine's browser. The address goes to the opener as it is, past any shell.
void OpenInBrowser(const std::string& url);

}  // namespace platform
