#pragma once
#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <deque>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

namespace QV {

// A server on this machine that answers each request with the next of its replies, byte for byte. An empty reply cuts
// the connection; kSilence holds it and says nothing. Without a reply it says that all is stored.
class LocalServer {
 public:
  static constexpr const char* kSilence = "silence";

  LocalServer() {
    sockaddr_in here{};
    here.sin_family = AF_INET;
    here.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof here;
    bind(door_, reinterpret_cast<sockaddr*>(&here), size);
    listen(door_, 8);
    getsockname(door_, reinterpret_cast<sockaddr*>(&here), &size);
    port_ = ntohs(here.sin_port);
    worker_ = std::thread([this] { Work(); });
  }
  ~LocalServer() {
    shutdown(door_, SHUT_RDWR);
    worker_.join();
    close(door_);
    for (const int guest : held_) close(guest);
  }

  std::string Host() const { return "127.0.0.1:" + std::to_string(port_); }
  void Reply(const std::string& bytes) {
    const std::lock_guard hold(lock_);
    replies_.push_back(bytes);
  }
  std::vector<std::string> Requests() {
    const std::lock_guard hold(lock_);
    return requests_;
  }
  static std::string Page(const std::string& status, const std::string& body) {
    return "HTTP/1.1 " + status + "\r\nContent-Length: " + std::to_string(body.size()) +
           "\r\nConnection: close\r\n\r\n" + body;
  }

 private:
  static std::string Receive(int guest) {
    std::string all;
    char some[65536];
    for (std::size_t whole = std::string::npos; all.size() < whole;) {
      const auto got = recv(guest, some, sizeof some, 0);
      if (got <= 0) break;
      all.append(some, static_cast<std::size_t>(got));
      const auto body = all.find("\r\n\r\n"), length = all.find("Content-Length: ");
      if (body != all.npos) whole = body + 4 + (length < body ? std::stoul(all.substr(length + 16)) : 0);
    }
    return all;
  }
  void Work() {
    for (int guest; (guest = accept(door_, nullptr, nullptr)) >= 0;) {
      const std::string request = Receive(guest);
      std::string reply = Page("200 OK", R"({"ok":true,"failed":0})");
      {
        const std::lock_guard hold(lock_);
        requests_.push_back(request);
        if (!replies_.empty()) {
          reply = replies_.front();
          replies_.pop_front();
        }
      }
      if (reply == kSilence) {
        held_.push_back(guest);
        continue;
      }
      send(guest, reply.data(), reply.size(), MSG_NOSIGNAL);
      close(guest);
    }
  }

  const int door_ = socket(AF_INET, SOCK_STREAM, 0);
  int port_ = 0;
  std::mutex lock_;
  std::deque<std::string> replies_;
  std::vector<std::string> requests_;
  std::vector<int> held_;
  std::thread worker_;
};

}  // namespace QV
