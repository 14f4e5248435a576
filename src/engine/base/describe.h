#pragma once

#include <boost/describe/bases.hpp>
#include <boost/describe/class.hpp>
#include <boost/describe/enum.hpp>
#include <boost/describe/enumerators.hpp>
#include <boost/describe/members.hpp>

// The one description of a class. It names the fields that data may set and the methods that data may call:
//
//     class QuitPopup : public PopupController {
//         ...
//         DESCRIBE(QuitPopup, (PopupController), m_title, OnQuit)
//     };
//
// JSON records, templates, clip events, buttons wired in data and calls by name all read it (see type_info.h).
// In data a field goes by its name without "m_". The last macro of a class, since it does not change access.
#define DESCRIBE(Class, Bases, ...) BOOST_DESCRIBE_CLASS(Class, Bases, (), (), (__VA_ARGS__))

// Names an enumeration's members, so that data can name them too. Stands behind the enumeration.
#define DESCRIBE_ENUM(Enum, ...) BOOST_DESCRIBE_ENUM(Enum, __VA_ARGS__)

// The same for more than fifty members, in two bracketed lists: DESCRIBE_LONG_ENUM(Key, (A, B), (C, D))
#define DESCRIBE_LONG_ENUM(Enum, First, Second)                                         \
    BOOST_DESCRIBE_ENUM_BEGIN(Enum)                                                     \
    BOOST_DESCRIBE_PP_FOR_EACH(BOOST_DESCRIBE_ENUM_ENTRY, Enum, DESCRIBE_OPENED First)  \
    BOOST_DESCRIBE_PP_FOR_EACH(BOOST_DESCRIBE_ENUM_ENTRY, Enum, DESCRIBE_OPENED Second) \
    BOOST_DESCRIBE_ENUM_END(Enum)
#define DESCRIBE_OPENED(...) __VA_ARGS__

// The same for an enumeration inside a class; stands inside the class.
#define DESCRIBE_NESTED_ENUM(Enum, ...) BOOST_DESCRIBE_NESTED_ENUM(Enum, __VA_ARGS__)
