/*
 * Starts nginx as a child process that serves a folder on a free local port, and stops it again in
 * the destructor. The constructor picks the port, writes a configuration, spawns the process and
 * polls until a connection succeeds, so tests can usually send requests right after it. Files
 * added to the folder later are served too, as nginx reads them on request.
 */
#pragma once

#include <csignal>
#include <cstdlib>
#include <stdexcept>
#include <string>
#include <thread>

#include <arpa/inet.h>
#include <fmt/format.h>
#include <spawn.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/base/files.h"

// Handed to posix_spawnp, so that nginx inherits the environment of the test.
extern char** environ;

// A real web server for the files of a folder, on a port of this machine.
class WebServer {
public:
    // The settings go into its "server" block: "limit_rate 1m;"
    explicit WebServer(const engine::Path& folder, const std::string& settings = "") : m_port(FreePort()) {
        // Configuration, pid, errors and temporary files go beside the served folder, not into it:
        // for "/tmp/web" that is "/tmp/web_server".
        const engine::Path own = folder.string() + "_server";
        std::filesystem::create_directories(own);
        std::filesystem::create_directories(folder);
        // nginx heeds the user directive only when it is started as root, and warns about it
        // otherwise.
        const std::string user = ::geteuid() == 0 ? "user root;" : "";
        // Doubled braces come out as single ones in fmt. With "daemon off" and "master_process
        // off" nginx stays one process, the one whose number m_process holds and the destructor
        // stops.
        engine::Files::Write(own / "nginx.conf", fmt::format(R"({0} daemon off; master_process off; pid {1}/pid;
error_log {1}/errors; events {{ worker_connections 256; }}
http {{ access_log off; client_body_temp_path {1}/a; proxy_temp_path {1}/b; fastcgi_temp_path {1}/c; uwsgi_temp_path {1}/d;
scgi_temp_path {1}/e; server {{ listen 127.0.0.1:{2}; root {3}; {4} }} }})",
                                                             user, own.string(), m_port, folder.string(), settings));
        const std::string configuration = (own / "nginx.conf").string(), errors = (own / "errors").string();
        // "-e" sends errors that come before the configuration is read to the same file. The
        // search goes through PATH, which is why /usr/sbin is added to it next.
        const char* const arguments[] = {"nginx", "-e", errors.c_str(), "-c", configuration.c_str(), nullptr};
        ::setenv("PATH", (std::string(::getenv("PATH")) + ":/usr/sbin").c_str(), 1);
        if (::posix_spawnp(&m_process, "nginx", nullptr, nullptr, const_cast<char* const*>(arguments), environ) != 0)
            throw std::runtime_error("nginx is missing; ./test installs it");
        // 500 attempts with pauses of 10 ms make about five seconds of waiting at the longest.
        for (int attempt = 0; attempt < 500 && !Answers(); ++attempt)
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    // Waiting after the signal reaps the child and lets it give up its port before the test goes
    // on.
    ~WebServer() {
        ::kill(m_process, SIGTERM);
        ::waitpid(m_process, nullptr, 0);
    }
    WebServer(const WebServer&) = delete;
    WebServer& operator=(const WebServer&) = delete;

    int Port() const { return m_port; }
    std::string Url(const std::string& file) const { return fmt::format("http://127.0.0.1:{}/{}", m_port, file); }

private:
    static sockaddr_in Address(int port) {
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_port = htons(static_cast<std::uint16_t>(port));
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        return address;
    }
    // Binding to port 0 makes the system choose one. The socket is closed again so that nginx can
    // listen there.
    static int FreePort() {
        const int socket = ::socket(AF_INET, SOCK_STREAM, 0);
        sockaddr_in address = Address(0);
        socklen_t size = sizeof address;
        ::bind(socket, reinterpret_cast<sockaddr*>(&address), size);
        ::getsockname(socket, reinterpret_cast<sockaddr*>(&address), &size);
        ::close(socket);
        return ntohs(address.sin_port);
    }
    bool Answers() const {
        const int socket = ::socket(AF_INET, SOCK_STREAM, 0);
        const sockaddr_in address = Address(m_port);
        const bool answers = ::connect(socket, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0;
        ::close(socket);
        return answers;
    }

    const int m_port;
    pid_t m_process = 0;
};
