/*
 * Sits between a client and a WebServer as a small proxy that cuts answers short. A thread takes
 * clients one at a time, reads the byte count and the real path from the request, asks the server
 * for that path and passes on the first bytes of the answer before it closes the connection. The
 * server is held by reference and must outlive this object.
 */
#pragma once

#include <string>
#include <thread>

#include "support/web_server.h"

// A line to a web server that breaks: of "/17/map.json" only the first 17 bytes of the answer come, headers included.
class CutLine {
public:
    explicit CutLine(const WebServer& server) : m_server(server) {
        sockaddr_in address = Address(0);
        socklen_t size = sizeof address;
        ::bind(m_listener, reinterpret_cast<sockaddr*>(&address), size);
        ::getsockname(m_listener, reinterpret_cast<sockaddr*>(&address), &size);
        ::listen(m_listener, 64);
        // Port 0 lets the system choose, so the number is known only after getsockname. Url() and
        // the thread need it, hence the thread starts last.
        m_port = ntohs(address.sin_port);
        m_thread = std::thread([this] { Work(); });
    }
    ~CutLine() {
        ::shutdown(m_listener, SHUT_RDWR);
        // The shutdown makes the waiting accept fail, which ends Work(). Closing comes after the
        // join, so the thread can't accept on a number that was given away again.
        m_thread.join();
        ::close(m_listener);
    }
    CutLine(const CutLine&) = delete;
    CutLine& operator=(const CutLine&) = delete;

    std::string Url(std::size_t bytes, const std::string& file) const {
        return fmt::format("http://127.0.0.1:{}/{}/{}", m_port, bytes, file);
    }

private:
    static sockaddr_in Address(int port) {
        return {.sin_family = AF_INET,
                .sin_port = htons(static_cast<std::uint16_t>(port)),
                .sin_addr = {htonl(INADDR_LOOPBACK)}};
    }
    // All that comes until the other side ends, or until the text holds `end`.
    static std::string Receive(int socket, const char* end = nullptr) {
        std::string text;
        char piece[4096];
        while (!end || text.find(end) == std::string::npos) {
            const ssize_t size = ::recv(socket, piece, sizeof piece, 0);
            if (size <= 0) break;
            text.append(piece, static_cast<std::size_t>(size));
        }
        return text;
    }
    static void Send(int socket, const std::string& text) { ::send(socket, text.data(), text.size(), MSG_NOSIGNAL); }

    void Work() const {
        for (int client = 0; (client = ::accept(m_listener, nullptr, nullptr)) >= 0; ::close(client)) {
            const std::string request = Receive(client, "\r\n\r\n");
            // In "GET /17/map.json HTTP/1.1" the number starts at 5 and the path at 7. A request
            // without a second slash gets no answer, just a closed connection.
            const auto number = request.find('/') + 1, path = request.find('/', number);
            if (path == std::string::npos) continue;
            // "Connection: close" is needed because Ask() reads until the server ends the
            // connection.
            const std::string answer = Ask("GET " + request.substr(path, request.find("\r\n") - path) +
                                           "\r\nHost: here\r\nConnection: close\r\n\r\n");
            // substr stops at the end of a shorter answer, so a large number lets all of it
            // through.
            Send(client, answer.substr(0, std::stoul(request.substr(number, path - number))));
        }
    }
    std::string Ask(const std::string& request) const {
        const int socket = ::socket(AF_INET, SOCK_STREAM, 0);
        const sockaddr_in address = Address(m_server.Port());
        ::connect(socket, reinterpret_cast<const sockaddr*>(&address), sizeof address);
        Send(socket, request);
        std::string answer = Receive(socket);
        ::close(socket);
        return answer;
    }

    const WebServer& m_server;
    const int m_listener = ::socket(AF_INET, SOCK_STREAM, 0);
    int m_port = 0;
    std::thread m_thread;
};
