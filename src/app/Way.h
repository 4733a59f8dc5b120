#pragma once

#include <functional>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <vector>

namespace ways {
// The openers that are offered for a way, the latest last.
std::vector<const void*>& offersFor(std::string_view way);
// Returns the opener that is used. Every way has one.
const void* latestOffer(std::string_view way);
}  // namespace ways

// Opens a screen whose class the caller doesn't know: `Ways::recipeBook(menu_id)`, or `onTap(button, Ways::mailbox)`.
template <class... Arguments>
struct Way {
    using Opener = std::function<void(Arguments...)>;

    // Arguments that are left out are 0 or empty, which means nothing in particular.
    template <class... Given>
    requires(sizeof...(Given) <= sizeof...(Arguments))
    void operator()(Given&&... given) const {
        if constexpr (sizeof...(Given) < sizeof...(Arguments))
            (*this)(std::forward<Given>(given)..., std::tuple_element_t<sizeof...(Given), std::tuple<Arguments...>>{});
        else
            opener(ways::latestOffer(name))(std::forward<Given>(given)...);
    }
    // Calls all openers, for a way that any number of domains offer.
    void all(Arguments... arguments) const {
        for (const void* offer : std::vector(ways::offersFor(name))) opener(offer)(arguments...);
    }

    static const Opener& opener(const void* offer) { return *static_cast<const Opener*>(offer); }

    std::string_view name;
};

// Defines where a way leads, as long as the object exists. A screen that others open has one in its file:
//
//     const Offer offer(Ways::mailbox, opens<MailListLayer>);
//
// An offer that is made later, as in a test, takes precedence.
template <class... Arguments>
class Offer {
public:
    Offer(Way<Arguments...> way, std::type_identity_t<std::function<void(Arguments...)>> opener)
        : name(way.name), opener(std::move(opener)) {
        ways::offersFor(name).push_back(&this->opener);
    }
    ~Offer() { std::erase(ways::offersFor(name), &opener); }
    Offer(const Offer&) = delete;
    Offer& operator=(const Offer&) = delete;

private:
    std::string_view name;
    typename Way<Arguments...>::Opener opener;
};
