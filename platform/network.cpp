/*
 * Carries out HTTP requests with libcurl on one background thread and opens links in the desktop's
 * browser. Send queues a request under a lock; the worker takes it out, fetches it with the lock
 * released and passes the answer on through engine::App::Post. The same stop token ends both the
 * wait for work and a running transfer, so that shutdown need not sit out a timeout.
 */
#include <curl/curl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

#include "engine/app.h"
#include "platform/http.h"

namespace platform {
namespace {

// In bytes, 8,388,608. A body of just that size still passes; the block that would exceed it is
// refused whole.
constexpr std::size_t kLargestBody = 8 << 20;

struct Waiting {
  HttpRequest request;
  std::function<void(const HttpAnswer&)> then;
};

std::size_t Receive(const char* data, std::size_t one, std::size_t count, void* body) {
  auto& text = *static_cast<std::string*>(body);
  if (text.size() + count > kLargestBody) return 0;  // ends the transfer
  text.append(data, one * count);
  return one * count;
}

// libcurl calls this again and again during a transfer, and anything but zero aborts it: true,
// despite the name, means stop.
int Continue(void* stop, curl_off_t, curl_off_t, curl_off_t, curl_off_t) {
  return static_cast<std::stop_token*>(stop)->stop_requested();
}

// Whether the address leads to this very machine, whatever else it holds.
bool IsHere(const std::string& url) {
  // libcurl's own parser picks out the host, so "localhost" in a path or before an "@" does not
  // count. What cannot be parsed is not here.
  const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> parts(curl_url(), curl_url_cleanup);
  char* host = nullptr;
  if (!parts || curl_url_set(parts.get(), CURLUPART_URL, url.c_str(), 0) ||
      curl_url_get(parts.get(), CURLUPART_HOST, &host, 0))
    return false;
  const std::string name = host;
  curl_free(host);
  return name == "localhost" || name == "127.0.0.1" || name == "[::1]";
}

HttpAnswer Fetch(const HttpRequest& request, std::stop_token stop) {
  const std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> curl(curl_easy_init(), curl_easy_cleanup);
  if (!curl) return {.status = 0, .body = "", .error = "no network library"};
  std::unique_ptr<curl_slist, decltype(&curl_slist_free_all)> headers(nullptr, curl_slist_free_all);
  // Appending returns the list's head. The old head is released first, or reset would free the
  // list that was just extended.
  for (const auto& header : request.headers) headers.reset(curl_slist_append(headers.release(), header.c_str()));
  HttpAnswer answer;
  const auto set = [&](CURLoption option, auto value) { curl_easy_setopt(curl.get(), option, value); };
  set(CURLOPT_URL, request.url.c_str());
  // A bare GET may use plain http; one with a header, a body or another method needs https, unless
  // it stays on this machine.
  const bool tells = request.method != "GET" || !request.headers.empty() || !request.body.empty();
  const bool here = IsHere(request.url);
  set(CURLOPT_PROTOCOLS_STR, tells && !here ? "https" : "http,https");  // redirects are not followed
  if (here) set(CURLOPT_NOPROXY, "*");
  set(CURLOPT_CUSTOMREQUEST, request.method.c_str());
  set(CURLOPT_HTTPHEADER, headers.get());
  if (!request.body.empty() || request.method == "POST") {
    set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request.body.size()));
    set(CURLOPT_POSTFIELDS, request.body.data());
  }
  set(CURLOPT_TIMEOUT_MS, static_cast<long>(request.timeout * 1000));
  set(CURLOPT_NOSIGNAL, 1L);
  set(CURLOPT_NOPROGRESS, 0L);
  set(CURLOPT_XFERINFOFUNCTION, Continue);
  set(CURLOPT_XFERINFODATA, &stop);
  set(CURLOPT_WRITEFUNCTION, Receive);
  set(CURLOPT_WRITEDATA, &answer.body);
  // Only a failed transfer sets the error: a 404 arrives with status 404 and none. One cut off for
  // size can have status 200, part of a body and an error.
  if (const CURLcode failed = curl_easy_perform(curl.get())) answer.error = curl_easy_strerror(failed);
  long status = 0;
  curl_easy_getinfo(curl.get(), CURLINFO_RESPONSE_CODE, &status);
  answer.status = static_cast<int>(status);
  return answer;
}

class Network final : public Http {
 public:
  void Send(const HttpRequest& request, std::function<void(const HttpAnswer&)> then) override {
    const std::lock_guard hold(lock_);
    waiting_.push_back({request, std::move(then)});
    more_.notify_one();
  }

 private:
  void Work(std::stop_token stop) {
    // After a stop the queue is still emptied, but no callback is posted any more.
    for (std::unique_lock hold(lock_); more_.wait(hold, stop, [&] { return !waiting_.empty(); });) {
      const Waiting next = std::move(waiting_.front());
      waiting_.pop_front();
      hold.unlock();
      const HttpAnswer answer = Fetch(next.request, stop);
      if (!stop.stop_requested()) engine::App::Post([then = next.then, answer] { then(answer); });
      hold.lock();
    }
  }

  std::mutex lock_;
  std::condition_variable_any more_;
  std::deque<Waiting> waiting_;
  // Being last, it also starts only once the lock and the queue exist.
  std::jthread worker_{[this](std::stop_token stop) { Work(stop); }};  // last: it ends first
};

}  // namespace

std::unique_ptr<Http> MakeNetwork() {
  // Runs once per process; a failure is remembered too, and each call then returns null.
  static const CURLcode ready = curl_global_init(CURL_GLOBAL_DEFAULT);
  return ready == CURLE_OK ? std::make_unique<Network>() : nullptr;
}

void OpenInBrowser(const std::string& url) {
  std::string opener = "xdg-open", address = url;
  char* const words[] = {opener.data(), address.data(), nullptr};
  pid_t opened = 0;
  // The waiting thread reaps the child, which would otherwise stay a zombie, without holding up
  // the caller.
  if (posix_spawnp(&opened, opener.c_str(), nullptr, nullptr, words, environ) == 0)
    std::thread([opened] { waitpid(opened, nullptr, 0); }).detach();
}

}  // namespace platform
