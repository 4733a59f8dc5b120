#pragma once

#include <exception>
#include <functional>
#include <string>
#include <type_traits>
#include <unordered_map>
#include <vector>

#include "error_message.pb.h"
#include "proto/Messages.h"
#include "server/save.pb.h"

class World;
class Peer;
struct Session;

// One request, or something else that happens to a player, and all it may work with. What it changes and sends takes
// effect only when it succeeds.
struct Visit {
    using Message = google::protobuf::Message;

    World& game;
    Peer* peer = nullptr;        // absent while the connection is lost
    Session* session = nullptr;  // absent before the login
    save::Player player{};       // the same; stored afterwards when it changed
    bool reply_first = false;    // set by a request whose reply has to arrive before what it pushes

    void push(const Message& message) { (reply_first ? after_reply : messages).push_back(pack(message)); }
    void reply(const Message& message) { messages.push_back(pack(message)); }

    std::vector<std::pair<int, std::string>> messages{};
    std::vector<std::pair<int, std::string>> after_reply{};

    static std::pair<int, std::string> pack(const Message& message) {
        return {wire::numberOf(*message.GetDescriptor()), message.SerializeAsString()};
    }
};

// Thrown when a request is not granted: the client gets the reply with this code and nothing else.
struct Refused : std::exception {
    explicit Refused(wire::error_message code) : code(code) {}
    const char* what() const noexcept override { return wire::error_message_Name(code).c_str(); }
    wire::error_message code;
};

// Which function answers which request.
class Answers {
public:
    struct Answer {
        std::function<void(Visit&, const Visit::Message&)> run;  // absent for what is not open yet
        int reply = 0;                                           // its number; 0 when nothing answers
        bool before_login = false;
    };

    // The function returns the reply, or void when the request has none.
    template <class Reply, class Request>
    void add(Reply (*function)(Visit&, const Request&)) {
        Answer& answer = answers[wire::numberOf<Request>()];
        if constexpr (!std::is_void_v<Reply>) answer.reply = wire::numberOf<Reply>();
        answer.run = [function](Visit& visit, const Visit::Message& message) {
            const auto& request = static_cast<const Request&>(message);
            if constexpr (std::is_void_v<Reply>) {
                function(visit, request);
            } else {
                visit.reply(function(visit, request));
            }
        };
    }

    // The same for requests that need no player. They store by themselves.
    template <class Reply, class Request>
    void addBeforeLogin(Reply (*function)(Visit&, const Request&)) {
        add(function);
        answers[wire::numberOf<Request>()].before_login = true;
    }

    // The answer to the request with this number. One that no domain knows yet is refused, or gets an empty reply if
    // the reply has no code. Nothing for a number that is no request.
    const Answer* find(int number);

private:
    std::unordered_map<int, Answer> answers;
};

// One per domain.
void answerLogin(Answers& answers);
void answerPlayer(Answers& answers);
void answerProps(Answers& answers);
void answerRestaurant(Answers& answers);
void answerGuests(Answers& answers);
void answerAdorns(Answers& answers);
void answerMenus(Answers& answers);
void answerPets(Answers& answers);
void answerMissions(Answers& answers);
void answerMails(Answers& answers);
void answerShops(Answers& answers);
void answerSign(Answers& answers);
void answerChat(Answers& answers);
void answerLeague(Answers& answers);
