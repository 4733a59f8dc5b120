#pragma once

#include <functional>
#include <type_traits>
#include <typeindex>
#include <unordered_map>

#include "proto/Messages.h"
#include "rules/Days.h"
#include "server/happened.h"
#include "server/players.h"
#include "server/sessions.h"
#include "server/visit.h"

// Repeating times, on the players' clock.
struct Schedule {
    enum Weekday { MONDAY, TUESDAY, WEDNESDAY, THURSDAY, FRIDAY, SATURDAY, SUNDAY };

    static Schedule hourly() { return {secondsAnHour, 0}; }
    static Schedule daily(int hour) { return {secondsADay, hour * secondsAnHour}; }
    static Schedule weekly(Weekday day, int hour) {
        return {7 * secondsADay, (day - THURSDAY) * secondsADay + hour * secondsAnHour};
    }

    std::int64_t period;
    std::int64_t offset;  // from the first midnight of 1970, which began a Thursday
};

// What the domains have registered: the requests that they answer, the events that they listen to, and their routines.
class Duties {
public:
    struct Answer {
        std::function<void(Visit&, const Visit::Message&)> run;  // absent when no domain answers
        int reply = 0;                                           // the reply's number; 0 if the request gets none
        bool before_login = false;

        bool hasCode() const;  // whether the reply has an error code, by which the client can tell a refusal
    };
    struct Watch {
        std::function<bool(const Players& players, int player_id, std::int64_t now)> is_due;
        void (*run)(Visit&);
    };
    struct Routine {
        std::string name;
        Schedule schedule;
        void (*run)(Transaction&, std::int64_t due);
    };

    // Lets every domain register.
    Duties();

    // Registers the function that answers a type of request. It returns the reply, or void if there is none or it
    // pushes the reply itself.
    template <class Reply, class Request>
    void answer(Reply (*function)(Visit&, const Request&)) {
        Answer& answer = newAnswer(*Request::descriptor());
        answer.run = [function](Visit& visit, const Visit::Message& message) {
            const auto& request = static_cast<const Request&>(message);
            if constexpr (std::is_void_v<Reply>) {
                function(visit, request);
            } else {
                visit.reply(function(visit, request));
            }
        };
    }
    // Like answer(), but for requests that need no player.
    template <class Reply, class Request>
    void answerBeforeLogin(Reply (*function)(Visit&, const Request&)) {
        answer(function);
        answers[wire::numberOf<Request>()].before_login = true;
    }

    // Calls the function whenever this event is told of a player.
    template <class Event>
    void hear(void (*function)(Visit&, const Event&)) {
        listeners[typeid(Event)].push_back(
            [function](Visit& visit, const void* event) { function(visit, *static_cast<const Event*>(event)); });
    }
    // Calls the function in every second in which `isDue` holds for the record that the domain keeps for a session.
    template <class Record>
    void whenDue(bool (*isDue)(const Record&, std::int64_t now), void (*function)(Visit&)) {
        const auto is_due = [isDue](const Players& players, int player_id, std::int64_t now) {
            return isDue(players.saved<Record>(SessionStore::ownerOf(player_id)), now);
        };
        watches.push_back({is_due, function});
    }
    // Calls the function once for each of these times, including those at which the server was off. The database keeps
    // under `name` how far the routine has come.
    void at(Schedule schedule, std::string name, void (*function)(Transaction&, std::int64_t due)) {
        routines.push_back({std::move(name), schedule, function});
    }

    // The answer to the request with this number. A request that no domain answers is refused. If its reply has no
    // error code, it gets an empty reply instead. Null if the number isn't a request's.
    const Answer* find(int number);
    void tell(Visit& visit, std::type_index type, const void* event) const;

    std::vector<Watch> watches;
    std::vector<Routine> routines;

private:
    Answer& newAnswer(const google::protobuf::Descriptor& request);

    std::unordered_map<int, Answer> answers;
    std::unordered_map<std::type_index, std::vector<std::function<void(Visit&, const void*)>>> listeners;
};

// A domain registers with one constant at the end of its file. Domains hear an event in the alphabetical order of their
// names.
//
//     const Domain domain("mails", [](Duties& duties) {
//         duties.answer(readMail);
//         duties.hear(welcome);
//     });
struct Domain {
    Domain(const char* name, void (*offer)(Duties&));
};
