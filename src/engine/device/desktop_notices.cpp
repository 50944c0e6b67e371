#include "engine/device/desktop_notices.h"

#include "engine/log.h"

#include <dbus/dbus.h>

namespace tidewake {

namespace {

constexpr int ANSWER_MILLISECONDS = 1000;

struct Message {
    explicit Message(DBusMessage* message) : Raw(message) {}
    Message(const Message&) = delete;
    ~Message() {
        if (Raw) dbus_message_unref(Raw);
    }
    DBusMessage* Raw;
};

struct Failure : DBusError {
    Failure() { dbus_error_init(this); }
    Failure(const Failure&) = delete;
    ~Failure() { dbus_error_free(this); }
};

DBusMessage* NewCall(const char* method) {
    return dbus_message_new_method_call("org.freedesktop.Notifications", "/org/freedesktop/Notifications",
                                        "org.freedesktop.Notifications", method);
}

// Returns the connection to the desktop's message bus, or null if there is none.
DBusConnection* Bus(Failure& failure) {
    static DBusConnection* bus = nullptr;
    if (bus && !dbus_connection_get_is_connected(bus)) { // the desktop may have been restarted
        dbus_connection_unref(bus);
        bus = nullptr;
    }
    if (!bus) bus = dbus_bus_get_private(DBUS_BUS_SESSION, &failure);
    if (bus) dbus_connection_set_exit_on_disconnect(bus, false);
    return bus;
}

}

std::optional<uint32_t> DesktopNotices::Show(const std::string& title, const std::string& text) {
    Failure failure;
    if (DBusConnection* bus = Bus(failure)) {
        Message call(NewCall("Notify"));
        const char *program = "Tidewake", *icon = "", *head = title.c_str(), *body = text.c_str(), **actions = nullptr;
        uint32_t replaced = 0, shown = 0;
        int32_t milliseconds = -1; // how long the notice is shown; -1 leaves this to the desktop
        dbus_message_append_args(call.Raw, DBUS_TYPE_STRING, &program, DBUS_TYPE_UINT32, &replaced, DBUS_TYPE_STRING,
                                 &icon, DBUS_TYPE_STRING, &head, DBUS_TYPE_STRING, &body, DBUS_TYPE_ARRAY,
                                 DBUS_TYPE_STRING, &actions, 0, DBUS_TYPE_INVALID);
        DBusMessageIter place, hints;
        dbus_message_iter_init_append(call.Raw, &place);
        dbus_message_iter_open_container(&place, DBUS_TYPE_ARRAY, "{sv}", &hints);
        dbus_message_iter_close_container(&place, &hints);
        dbus_message_iter_append_basic(&place, DBUS_TYPE_INT32, &milliseconds);
        Message reply(dbus_connection_send_with_reply_and_block(bus, call.Raw, ANSWER_MILLISECONDS, &failure));
        if (reply.Raw && dbus_message_get_args(reply.Raw, &failure, DBUS_TYPE_UINT32, &shown, DBUS_TYPE_INVALID))
            return shown;
    }
    static bool isTold = false;
    if (!std::exchange(isTold, true)) LogInformation(std::string("No notification service found: ") + failure.message);
    return {};
}

void DesktopNotices::TakeBack(uint32_t notice) {
    Failure failure;
    DBusConnection* bus = Bus(failure);
    if (!bus) return;
    Message call(NewCall("CloseNotification"));
    dbus_message_append_args(call.Raw, DBUS_TYPE_UINT32, &notice, DBUS_TYPE_INVALID);
    dbus_message_set_no_reply(call.Raw, true);
    dbus_connection_send(bus, call.Raw, nullptr);
    dbus_connection_flush(bus);
}

}
