# For ./play: makes the desktop open links to the game with it, for this user only. Does nothing without a
# desktop.

# open_links_with PROGRAM
open_links_with() {
    [ -n "${DISPLAY:-}${WAYLAND_DISPLAY:-}" ] && [ -n "${HOME:-}" ] || return 0
    local folder="${XDG_DATA_HOME:-$HOME/.local/share}/applications" name=vantrel.desktop scheme=x-scheme-handler/vantrel
    # Quoted only if it must be, since not every program that reads the file understands quotes. Each
    # backslash counts twice.
    local program=$1
    [[ $1 =~ ^[[:alnum:]/._+-]+$ ]] ||
        program="\"$(sed 's/\\/\\\\/g; s/["`$]/\\&/g; s/\\/\\\\/g; s/%/%%/g' <<< "$1")\""
    # Behind "--" the program accepts nothing but links, so a link can't smuggle in other options.
    local entry="[Desktop Entry]
Type=Application
Name=Vantrel
Icon=$root/content/art/app/vantrel.svg
Exec=$program -- %u
MimeType=$scheme;
Categories=Game;"
    [ "$entry" != "$(cat "$folder/$name" 2>/dev/null)" ] || return 0
    { mkdir -p "$folder" && printf '%s\n' "$entry" > "$folder/$name"; } 2>/dev/null || return 0
    { update-desktop-database "$folder"; xdg-mime default "$name" "$scheme" || gio mime "$scheme" "$name"; } >/dev/null 2>&1 || true
}
